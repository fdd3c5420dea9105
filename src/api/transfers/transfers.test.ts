/*
 * Pins the exact requests that the calls for transfers, pushes, exchanges, domain entries and
 * registrant templates send, and how some of their replies are read. One table pairs calls with
 * the expected path and fields. Further tests feed made-up replies to push calls, and the last
 * ones check the rules that decide which rows a user can select, resend or delete.
 */
import { expect, test } from 'vitest';
import { captureRequests, readReply } from '../../../tests/capture_requests';
import { answerExchange, offerExchange } from '../push/exchange';
import {
  cancelPush,
  canChoose,
  getPushedDomains,
  pushDomains,
  receivePushes,
  refusePushes,
} from '../push/push';
import {
  addRegistrantTemplate,
  canDelete,
  changeRegistrant,
  changeRegistrants,
  refreshTemplateCopy,
} from '../registrants';
import { submitDomainEntry } from './entry';
import { sendTransfersIn } from './in';
import {
  canSelect,
  canSendAgain,
  resendTransferCode,
  getTargetRegistrars,
  sendTransfersOut,
  TransferOut,
} from './out';

const push = { fzid: '', ymlb: 'a.cn\nb.cn', puid: '7', sm: 'x', qian: '0', pushfs: '0', zffs: '0' };
const template = {
  mbmc: 'T',
  gsid: '1',
  lxrid: '2',
  email: 'a@b.cn',
  sheng: 'S',
  shi: 'C',
  youbian: '1000',
  phone: ['86', '010', '123'],
  re_yzm: 'x1',
} as const;
/**
 * The part that both template rows share. The `phone` array becomes `dianhua1` to `dianhua3`, and
 * each row appends its own ending, because the address and the optional fields come last.
 */
const TEMPLATE =
  'user_ym/mb_add mbmc=T gsid=1 lxrid=2 email=a@b.cn sheng=S shi=C youbian=1000 dianhua1=86 dianhua2=010 dianhua3=123 re_yzm=x1 chkagreement=1';

// Empty values matter here: the second line of the transfer has no price to confirm, yet `qr[1]=`
// is sent, so that the indexes of `qr` still match those of `ym`. An empty `ty`, however, is left
// out. In the address, the full-width comma becomes "," and "A" alone becomes "A,".
test.each([
  [
    () => sendTransfersIn(['a.cn|c1', 'b.cn'], 'x', ['1', '']),
    'user_ym/zhuanru_add bzsm=x ym[0]=a.cn|c1 ym[1]=b.cn qr[0]=1 qr[1]=',
  ],
  [() => getTargetRegistrars(true), 'user_ym/zhuanchu_okzcs fs=快速转出'],
  [() => getTargetRegistrars(false), 'user_ym/zhuanchu_okzcs fs='],
  [
    () => sendTransfersOut(['a.cn'], '普通转出', ['r', 's'], 'z'),
    'user_ym/zhuanchu_add fs=普通转出 zcs=z sm[0]=r sm[1]=s ym[0]=a.cn',
  ],
  [() => resendTransferCode('1'), 'user_ym/zhuanchu_cz id=1 fs=cxfs'],
  [
    () => pushDomains(push),
    'user_ym/push fzid= ymlb=a.cn\nb.cn puid=7 sm=x qian=0 pushfs=0 zffs=0 chkagreement=1',
  ],
  [() => receivePushes(5, '2', { ty: '' }), 'user_ym/push_cz id=5 fs=1 qkjx=2'],
  [() => receivePushes(5, '1', { ty: '3' }), 'user_ym/push_cz id=5 fs=1 qkjx=1 ty=3'],
  [() => receivePushes(5, '0'), 'user_ym/push_cz id=5 fs=1 qkjx=0'],
  [() => cancelPush(5), 'user_ym/push_cz id=5 fs=2 qkjx=0'],
  [() => refusePushes(5), 'user_ym/push_cz id=5 fs=3 qkjx=0'],
  [
    () => offerExchange('a.cn', '', 'a@b.cn', '7'),
    'user_ym/jiaohuan fzid= ymlb=a.cn puid=7 pemail=a@b.cn chkagreement=1',
  ],
  [() => answerExchange('a.cn', '2', '5'), 'user_ym/jiaohuan_cz fs=2 id=5'],
  [() => answerExchange('a.cn', '1', '5'), 'user_ym/jiaohuan_cz fs=1 id=5 chkagreement=1 ymlb=a.cn'],
  [() => submitDomainEntry(['a.cn', 'b.cn'], 'z', '9'), 'user_rk/add zid=9 zcs=z ymlb=a.cn,b.cn'],
  [() => refreshTemplateCopy('1', true, 'z'), 'user_ym/mb_wbsx id=1 zcs=z fs=0'],
  [() => changeRegistrants(['a.cn'], 'g', '1'), 'user_ym/mb_gh fzid=g mbid=1 ym[0]=a.cn'],
  [() => changeRegistrant('1', 'a.cn'), 'user_ym/mb_gh ym=a.cn mbid=1'],
  [() => addRegistrantTemplate({ ...template, address: 'A，B' }), `${TEMPLATE} dizhi=A,B`],
  [
    () => addRegistrantTemplate({ ...template, area: 'X', guojia: 'US', address: 'A' }),
    `${TEMPLATE} xian=X guojia=US lxfs=1 dizhi=A,`,
  ],
])('the call %s sends the request %s', async (run, sent) => {
  // The whole text is compared, so reordering the properties in a `fields` function breaks a row
  // even if the values stay the same.
  expect(await captureRequests(run)).toBe(sent);
});

test('if the server refuses to push some domains, its reply contains these domains and the reasons', async () => {
  // The list mixes the shapes that have to be handled: an object, a bare domain name, an object
  // without a domain, and null. The last two name no domain and are dropped; the bare name gets an
  // empty reason.
  const refusal = { code: -1, data: [{ ym: 'a.cn', msg: 'no' }, 'b.cn', { msg: 'lost' }, null] };
  const { data } = await readReply(() => pushDomains(push), refusal);
  expect(data.map(({ ym, msg }) => `${ym}:${msg}`)).toEqual(['a.cn:no', 'b.cn:']);
});

test('receivePushes() returns the payment order if the push has to be paid first', async () => {
  const refusal = { code: -10, data: [], alipay: 'app_id=1' };
  const { data, alipay } = await readReply(() => receivePushes(5, '1'), refusal);
  // An empty array is truthy, so this passes only if the empty `data` is read as a falsy value.
  // Otherwise `||` would never get to the payment order.
  expect(data || alipay).toBe('app_id=1');
});

test('getPushedDomains() returns null if the reply has no data', async () => {
  expect(await readReply(() => getPushedDomains(1), { data: [] })).toBeNull();
});

test('canChoose() accepts only pushes that are free of charge and still unanswered', () => {
  // An empty price doesn't count as free, although "0" and "0.00" do.
  expect(['0.00', '0', '0.50', ''].map((qian) => canChoose({ qian, zt: 0 }))).toEqual([
    true,
    true,
    false,
    false,
  ]);
  expect(canChoose({ qian: '0', zt: 1 })).toBe(false);
});

// The name of the method must match exactly: a trailing space is enough to close the third
// transfer. In the last row, `qxok` 2 allows the selection in spite of state 7, since any value
// but 0 counts.
test.each([
  [{ zt: 1, fs: '普通转出' }, true, true],
  [{ zt: 1, fs: '普通转出', ok_del: 1 }, true, false],
  [{ zt: 1, fs: '普通转出 ' }, false, false],
  [{ zt: 7, qxok: 2 }, true, false],
])(
  'for a transfer with %j, canSelect() returns %s and canSendAgain() returns %s',
  (row, selectable, resend) => {
    // Parsing fills in the fields that a row leaves out; a missing `qxok` has to become 0, or the
    // third row could be selected.
    const data = TransferOut.parse(row);
    expect([canSelect(data), canSendAgain(data)]).toEqual([selectable, resend]);
  },
);

test('canDelete() returns false only for an approved template that is the default', () => {
  const deleted = [
    [1, '否'],
    [1, '是'],
    [2, '是'],
  ].map(([zt, mr]) => canDelete({ zt: Number(zt), mr: String(mr) }));
  expect(deleted).toEqual([true, false, true]);
});
