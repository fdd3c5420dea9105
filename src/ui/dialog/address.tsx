import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { type Infer, int, list, record, text } from '#/base/record';
import { whileOpen } from '#/navigation/page_scope';
import { stack } from '#/navigation/stack';
import type { Close } from '../basic/popup';
import { showModal } from './dialog';
import { Picker, Wheels } from './picker';
import { Wheel } from './wheel';

const place = { lng: text, lat: text };

export type AddressDistrict = Infer<typeof AddressDistrict>;
export const AddressDistrict = record({ id: int, area: text, areaid: text, cityid: text, ...place });

export type AddressCity = Infer<typeof AddressCity>;
export const AddressCity = record({
  id: int,
  city: text,
  cityid: text,
  provinceid: text,
  ...place,
  district: list(AddressDistrict),
});

export type AddressProvince = Infer<typeof AddressProvince>;
export const AddressProvince = record({
  id: int,
  provinceid: text,
  province: text,
  ...place,
  cities: list(AddressCity),
});

/** The place that the user has chosen. `district` is undefined if the city has no districts. */
export interface Address {
  readonly province: AddressProvince;
  readonly city?: AddressCity;
  readonly district?: AddressDistrict;
}

/**
 * Lets the user pick a district of China. By default, the list of places that is built into the app is used. Resolves
 * with undefined if the user closes the sheet.
 */
export async function askAddress(provinces: readonly AddressProvince[] = []): Promise<Address | undefined> {
  const { page } = stack;
  const known = provinces.length > 0 ? provinces : await loadAddressData();
  return whileOpen(page, showModal)<Address>(
    'sheet',
    (close) => <AddressPicker provinces={known} close={close} />,
    {
      label: t('选择所在地区'),
    },
  );
}

interface AddressPickerProps {
  readonly provinces: readonly AddressProvince[];
  readonly close: Close<Address>;
}

function AddressPicker({ provinces, close }: AddressPickerProps) {
  const [at, setAt] = useState({ province: 0, city: 0, district: 0 });
  const province = provinces[at.province]!;
  const city = province.cities[at.city];
  const districts = city?.district ?? [];
  return (
    <Picker onClose={() => close()} onOk={() => close({ province, city, district: districts[at.district] })}>
      <Wheels>
        <Wheel
          items={provinces.map((each) => t(each.province))}
          at={at.province}
          onTurn={(turned) => setAt({ province: turned, city: 0, district: 0 })}
          label={t('省')}
        />
        <Wheel
          items={province.cities.map((each) => t(each.city))}
          at={at.city}
          onTurn={(turned) => setAt({ ...at, city: turned, district: 0 })}
          label={t('市')}
          row={40}
        />
        <Wheel
          items={districts.map((each) => t(each.area))}
          at={at.district}
          onTurn={(turned) => setAt({ ...at, district: turned })}
          label={t('区')}
          row={40}
        />
      </Wheels>
    </Picker>
  );
}

let loading: Promise<readonly AddressProvince[]> | undefined;

/**
 * Loads the list of places that is built into the app. The list is large, so it is loaded only when a picker first
 * needs it.
 */
function loadAddressData(): Promise<readonly AddressProvince[]> {
  loading ??= import('@vant/area-data').then(({ areaList }) => provincesOf(areaList));
  loading.catch(() => {
    loading = undefined;
  });
  return loading;
}

/**
 * Names of places by their codes. The first two digits of a code are those of its province, the first four those of its
 * city.
 */
interface Areas {
  readonly province_list: Readonly<Record<string, string>>;
  readonly city_list: Readonly<Record<string, string>>;
  readonly county_list: Readonly<Record<string, string>>;
}

function provincesOf({ province_list, city_list, county_list }: Areas): readonly AddressProvince[] {
  const within = (names: Readonly<Record<string, string>>, start: string) =>
    Object.entries(names).filter(([code]) => code.startsWith(start));
  return Object.entries(province_list).map(([provinceid, province]) =>
    AddressProvince.parse({
      id: provinceid,
      provinceid,
      province,
      cities: within(city_list, provinceid.slice(0, 2)).map(([cityid, city]) => ({
        id: cityid,
        city,
        cityid,
        provinceid,
        district: within(county_list, cityid.slice(0, 4)).map(([areaid, area]) => ({
          id: areaid,
          area,
          areaid,
          cityid,
        })),
      })),
    }),
  );
}
