import { expect, test } from 'vitest';
import { captureRequests } from '../../../tests/capture_requests';
import { abandonRenewal, protectDomain, setManagementPanel } from '../domain/detail';
import { getDeletedDomains, getMyDomains, type MyDomainsQuery } from './domains';
import { moveToGroup, saveGroup } from './groups';

const paging = { page: 2, limit: 50 };
const filter = { gjz_cha: 'a.cn', zdxf: '0' };

test.each<[MyDomainsQuery, string]>([
  [{ tab: {}, filter: {} }, 'gjz_cha='],
  [{ tab: { ymzt: '9992' }, filter: {} }, 'gjz_cha= jgpx=5 ymzt=9992'],
  [{ tab: { ymzt: '9998' }, filter: {}, ascending: false }, 'gjz_cha= ymzt=9998 field=dqsj order=desc'],
  [{ tab: { zdxf: '2' }, filter }, 'gjz_cha=a.cn zdxf=0'],
  [{ tab: { oksc: '1' }, filter: {}, ascending: true }, 'gjz_cha= oksc=1 field=okscsj order=asc'],
])('getMyDomains() with the query %j sends the request %s', async (query, fields) => {
  expect(await captureRequests(() => getMyDomains(paging, query))).toBe(
    `user_ym/ym_list page=2 limit=50 ${fields}`,
  );
});

const group = { mc: 'n', bz: '', dp: '1', px: '3' };
const moved = { domains: ['a.cn', 'b.cn'], fs: '0', fenzu: 'new' };

test.each([
  [
    () => getDeletedDomains(paging, { filter: { ...filter }, ascending: true }),
    'user_ym/ym_sclist page=2 limit=50 order=asc ym=a.cn zdxf=0',
  ],
  [() => abandonRenewal(['a.cn', 'b.cn']), 'user_ym/gaizdxf zdxf=2 ym[0]=a.cn ym[1]=b.cn'],
  [() => abandonRenewal(['a.cn'], { isOff: true }), 'user_ym/gaizdxf zdxf=0 ym[0]=a.cn'],
  [
    () => setManagementPanel('a.cn', { isOn: false, forAll: true }),
    'user_ym/glmb_kaiguan ym=a.cn fs=2 vbset=1',
  ],
  [() => protectDomain('a.cn', false), 'user_ym/ymbaohu ym=a.cn fs=0 dan=1'],
  [() => saveGroup({ ...group, id: '' }), 'user_ym/fenzu_edit mc=n bz= dp=1 px=3'],
  [() => saveGroup({ ...group, id: '7' }), 'user_ym/fenzu_edit mc=n bz= dp=1 px=3 id=7'],
  [
    () => moveToGroup({ ...moved, choGroupId: '0' }),
    'user_ym/fenzu_set fzid= fzid22=0 fs=0 ym[0]=a.cn ym[1]=b.cn fenzu=new',
  ],
  [
    () => moveToGroup({ ...moved, groupId: '5', choGroupId: '12' }),
    'user_ym/fenzu_set fzid=5 fzid22=12 fs=0 ym[0]=a.cn ym[1]=b.cn fenzu=',
  ],
])('the call %s sends the request %s', async (run, sent) => {
  expect(await captureRequests(run)).toBe(sent);
});
