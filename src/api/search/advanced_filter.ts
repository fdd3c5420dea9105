import { AdvancedFilterChildrenModel } from '#/base/advanced_filter';
import type { FilterType } from '#/base/filter_type';
import { flavor } from '#/base/settings';
import type { Manner } from '#/network/request';
import { accountInfo, isZzmj } from '../account/account';
import { getUserZuList } from '../account/sub_accounts';
import { call } from '../call';
import { rowsOf } from '../replies';
import { completeForm, hasMembers, successRecordForm, withMembers } from './filter_form';
import { myBidFilterConfig, myDomainFilterConfig } from './own_choices';

/** What the server calls the form of each list; each brand has its own, but for the user's sales. */
const FORMS: Readonly<Record<FilterType, string>> = {
  rush: 'qz',
  bid: 'jj',
  onePrice: 'ykj',
  onePriceShop: 'ykj',
  onePriceSuccessRecord: 'ykj',
  myDomain: 'myym',
  myBid: 'myjj',
  bidEnd: 'jjjs',
  csz: 'csz',
  yxj: 'csz',
  ycs: 'csz',
};

const filterForm = call('app/get_appjson', {
  fields: (type: FilterType) => {
    const form = FORMS[type];
    return { lx: form === 'csz' || flavor() === 'koRvan' ? form : `${form}hk` };
  },
  reply: rowsOf(AdvancedFilterChildrenModel),
});

const OWN_OPTIONS: Readonly<Partial<Record<FilterType, typeof myDomainFilterConfig>>> = {
  myDomain: myDomainFilterConfig,
  myBid: myBidFilterConfig,
  bidEnd: myBidFilterConfig,
  csz: myDomainFilterConfig,
  yxj: myDomainFilterConfig,
  ycs: myDomainFilterConfig,
};

/** The pages of the form by which a list is filtered. */
export async function getAdvancedFilter(
  type: FilterType,
  manner: Manner = {},
): Promise<readonly AdvancedFilterChildrenModel[]> {
  const [menu, own] = await Promise.all([filterForm.with(manner)(type), OWN_OPTIONS[type]?.with(manner)()]);
  return completeForm(
    type === 'onePriceSuccessRecord' ? await ofSuccessRecord(menu, manner) : menu,
    type,
    own,
  );
}

async function ofSuccessRecord(menu: readonly AdvancedFilterChildrenModel[], manner: Manner) {
  // Without the account the form only offers less.
  const account = await accountInfo
    .with(manner)()
    .catch(() => undefined);
  const form = successRecordForm(menu, !!account?.data && isZzmj(account.data));
  if (!hasMembers(form)) return form;
  const { extra } = await getUserZuList.with(manner)();
  return withMembers(form, extra.uid);
}
