import { ignoreFailure } from '#/base/failure';
import { FilterNode } from '#/base/filter/advanced_filter';
import type { FilterType } from '#/base/filter/filter_type';
import { currentBrand } from '#/base/settings';
import type { RequestOptions } from '#/network/request';
import { getAccountSummary, isTopSeller } from '../account/account';
import { getSubAccounts } from '../account/sub_accounts';
import { call } from '../call';
import { rowsOf } from '../replies';
import { completeForm, hasMembers, successRecordForm, withMembers } from './filter_form';
import { getMyBidChoices, getMyDomainChoices } from './own_choices';

/** The server's name for the filter form of each list. For Sorvi, "hk" is added to all names except "csz". */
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
    return { lx: form === 'csz' || currentBrand() === 'korvan' ? form : `${form}hk` };
  },
  reply: rowsOf(FilterNode),
});

const OWN_OPTIONS: Readonly<Partial<Record<FilterType, typeof getMyDomainChoices>>> = {
  myDomain: getMyDomainChoices,
  myBid: getMyBidChoices,
  bidEnd: getMyBidChoices,
  csz: getMyDomainChoices,
  yxj: getMyDomainChoices,
  ycs: getMyDomainChoices,
};

/** Returns the pages of the advanced filter for a list. */
export async function getAdvancedFilter(
  type: FilterType,
  options: RequestOptions = {},
): Promise<readonly FilterNode[]> {
  const [menu, own] = await Promise.all([filterForm.with(options)(type), OWN_OPTIONS[type]?.with(options)()]);
  return completeForm(
    type === 'onePriceSuccessRecord' ? await ofSuccessRecord(menu, options) : menu,
    type,
    own,
  );
}

async function ofSuccessRecord(menu: readonly FilterNode[], options: RequestOptions) {
  // If the account can't be loaded, the form still works, but has fewer options.
  const account = await ignoreFailure(getAccountSummary.with(options)());
  const form = successRecordForm(menu, !!account?.data && isTopSeller(account.data));
  if (!hasMembers(form)) return form;
  const { extra } = await getSubAccounts.with(options)();
  return withMembers(form, extra.uid);
}
