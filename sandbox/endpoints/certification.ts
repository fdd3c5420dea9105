/*
 * Manages the identity documents of an account: upload, submission, review, update, deletion and
 * the choice of the owner. Pictures are uploaded first, and submissions then refer to them by the
 * returned 'upload/' path. A review is a timer that changes the stored object after CHECKING_MS,
 * so lists show the result without a further request. The first approval on an account without a
 * holder also decides its owner. The owner's certification can be updated but not deleted, and
 * rowOf tells the app the same through its flags.
 */
import { filterRows } from '../conditions';
import { done, type Form, pageOf, refused } from '../reply';
import { type Account, CODE, formatTime, lazyState } from '../world';
import type { Endpoint } from './index';

/** How long the review of a document takes. */
const CHECKING_MS = 20_000;

export interface Certification {
  readonly id: number;
  /** The code for the kind of document. */
  readonly kind: string;
  name: string;
  number: string;
  /**
   * Empty for a person. If it is set, it is shown instead of the name, and updates need a company
   * name.
   */
  company: string;
  /**
   * The time of submission, and after an approved update the time of that approval.
   */
  at: number;
  state: 'waiting' | 'approved' | 'refused';
  /** The state of a newer document that is to replace this one. Undefined if there is none. */
  update?: 'waiting' | 'refused';
}

export const certificationsOf = lazyState(({ holder }: Account): Certification[] => {
  // An account without a holder starts with no documents, so its first approved one makes the
  // owner.
  if (!holder) return [];
  // About 463 days ago.
  const at = Date.now() - 4e10;
  const person = { kind: '1', company: '', at, state: 'approved' } as const;
  return [
    { ...person, id: 1, name: holder, number: '110101199003070011' },
    { ...person, id: 2, name: 'LI SHA', kind: '2', number: 'E16816801' },
    {
      ...person,
      id: 3,
      name: '沙小盒',
      number: '110101198802140026',
      company: '沙盒网络有限公司',
      kind: '3',
    },
    { ...person, id: 4, name: '沙大盒', number: '110101197001010016', state: 'refused' },
  ];
});

interface Owner {
  /** The id of the certification whose person or company owns the account. */
  id: number;
  /**
   * Falls by one with each change of owner. At 0, further changes are refused.
   */
  changesLeft: number;
}
export const ownerOf = lazyState((): Owner => ({ id: 1, changesLeft: 1 }));

/** Whether the user has proven their identity with the national identity service. */
export const nationalOf = lazyState(() => ({ isProven: false }));

/** Approves a certification. If the account has no owner yet, this person or company becomes the owner. */
function approve(account: Account, certification: Certification): void {
  certification.state = 'approved';
  // An account that already has a holder keeps it, so later approvals only change the state of the
  // document.
  if (account.holder) return;
  account.holder = certification.company || certification.name;
  // The owner's id starts as 1, which needn't be the id of the document just approved, so it has
  // to be set here.
  ownerOf(account).id = certification.id;
}

/**
 * The id in the form is text. A missing id matches nothing, so callers have to handle undefined.
 */
const find = (account: Account, { id }: Form) =>
  certificationsOf(account).find((each) => String(each.id) === id);

/**
 * States go to the app as numbers and updates as strings, and the same word has different codes in
 * the two tables: 'waiting' is 0 here but 3 below.
 */
const STATES = { waiting: 0, approved: 1, refused: 2 } as const;
const UPDATES = { waiting: '3', refused: '2' } as const;

/** Masks a document number, as the list shows it. */
const hidden = (number: string): string => `${number.slice(0, 4)}****${number.slice(-4)}`;

/**
 * Builds the row for the list. Numbers leave only in masked form: '110101199003070011' becomes
 * '1101****0011'. For a person, `gshm` stays empty, because the empty company name ends the
 * expression early.
 */
function rowOf(each: Certification, account: Account) {
  const { id, kind, name, number, company, at, state, update } = each;
  const isOwner = ownerOf(account).id === id;
  const isApproved = state === 'approved';
  return {
    id,
    mc: company || name,
    gsmc: company,
    gshm: company && hidden('91110000SANDBOX168'),
    sfzhm: hidden(number),
    zjlx: kind,
    zjlxid: kind,
    sj: formatTime(at),
    zt: STATES[state],
    bd: isOwner ? 1 : 0,
    shsm: state === 'refused' ? '证件照片不清晰，请重新提交' : '',
    gxzt: update ? UPDATES[update] : '0',
    gxsm: update === 'refused' ? '证件已过期' : '',
    update_type: isOwner ? 'zjgx' : 'ptzj_zlgx',
    can_update: isApproved ? 1 : 0,
    can_change: isOwner ? 1 : 0,
    can_delete: isOwner ? 0 : 1,
  };
}

/**
 * 1000 times 1024, which is the 1000k in the message.
 */
const MOST_BYTES = 1_024_000;
/** The result of the text recognition for each kind of picture. The content of the picture doesn't matter. */
const READ: Readonly<Record<string, object>> = {
  sfz: { xm: '欧阳小盒', hm: '110101198802140026' },
  yyzz: { xm: '沙盒网络有限公司', hm: '91110000SANDBOX168' },
  hz: { xm: 'SHA XIAO HE', hm: 'E16816816', isyzsj: 1 },
};
/** The pictures that each kind of document needs. */
const PICTURES: Readonly<Record<string, readonly string[]>> = {
  1: ['sfztu1', 'sfztu2'],
  2: ['sfztu1'],
  3: ['sfztu1', 'sfztu2', 'sfztu3'],
  4: ['sfztu1'],
  5: ['sfztu3'],
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/renzheng_up': (world, { zd = '', ...files }) => {
    // `zd` names the field with the picture. The same name with '.size' behind it holds the size
    // in bytes, and it also selects the recognized text in READ.
    if (!files[zd]) return refused('请选择图片');
    if (Number(files[`${zd}.size`]) > MOST_BYTES) return refused('单张图片大小不得超过1000k');
    // A field without an entry in READ reports code 0 for the recognition, but the upload still
    // succeeds.
    const sbxx = READ[zd] ? { code: 1, data: READ[zd] } : { code: 0 };
    return { ...done, data: `upload/${world.newId()}_${files[zd]}`, sbxx };
  },

  'user_main/smrenzheng_sj_sms': () => ({ ...done, msg: '验证码已发送' }),

  'user_main/renzheng_add': (world, form, { account }) => {
    const { zjlx = '', xing = '', ming = '', sfzhm1 = '', gsmc = '', sjhm, code } = form;
    const pictures = PICTURES[zjlx];
    if (!pictures) return refused('请选择证件类型');
    // Every picture for this kind must have been uploaded before. Kind 3 needs three, and a
    // missing field fails the test like a wrong path.
    if (pictures.some((name) => !form[name]?.startsWith('upload/'))) return refused('请上传证件照片');
    // The code matters only if the form contains a phone number.
    if (sjhm && code !== CODE) return refused('手机验证码错误');
    const about = { kind: zjlx, name: xing + ming, number: sfzhm1, company: gsmc };
    const added: Certification = { id: world.newId(), ...about, at: Date.now(), state: 'waiting' };
    certificationsOf(account).unshift(added);
    // The timer holds the same object as the list, so the approval shows there. With unref, a
    // pending review doesn't keep the process alive.
    setTimeout(() => approve(account, added), CHECKING_MS).unref();
    return { ...done, msg: '提交成功，请等待审核' };
  },

  'user_main/renzheng_sm_list': (_, form, { account }) =>
    pageOf(filterRows(certificationsOf(account), form), form, (each) => rowOf(each, account)),

  'user_main/renzheng_info': (_, form, { account }) => {
    const found = find(account, form);
    if (!found) return refused('认证不存在');
    const { id, kind, name, number, company } = found;
    const gshm = company && hidden('91110000SANDBOX168');
    const data = { id, zjlx: kind, xm: name, sfzhm: hidden(number), gsmc: company, gshm };
    return { ...done, data };
  },

  'user_main/renzheng_gx': (_, form, { account }) => {
    const found = find(account, form);
    // A document must have been approved once before it can be updated. It stays approved while
    // the update waits.
    if (!found || found.state !== 'approved') return refused('认证不存在');
    if (found.update === 'waiting') return refused('您的更新正在审核中，请勿重复提交');
    // One of the two pictures is enough, but each one that is given must be an uploaded file.
    const pictures = [form.sfztu1, form.sfztu3].filter(Boolean);
    if (!pictures.length || pictures.some((place) => !place!.startsWith('upload/')))
      return refused('请上传证件照片');
    const { xing = '', ming = '', gsmc = '', sfzhm = '' } = form;
    // A company needs its company name. For a person, either part of the name will do.
    if (found.company ? !gsmc : !(xing || ming)) return refused('请填写认证信息');
    found.update = 'waiting';
    // The new values are fixed now but reach the document only on approval. Until then, the list
    // shows the old ones.
    const about = {
      name: xing + ming || found.name,
      company: found.company && gsmc,
      // The app only knows the masked number. If the app sends the masked number, the stored number doesn't change.
      number: !sfzhm || sfzhm.includes('*') ? found.number : sfzhm,
    };
    // Clearing `update` ends the waiting state, so the next update is accepted again.
    const approved = () => Object.assign(found, { ...about, at: Date.now(), update: undefined });
    setTimeout(approved, CHECKING_MS).unref();
    return { ...done, msg: '提交成功，请等待审核' };
  },

  'user_main/renzheng_del': (_, form, { account }) => {
    const all = certificationsOf(account);
    const found = find(account, form);
    // The same refusal answers an unknown id and the owner's document. Deleting the latter would
    // leave the owner's id pointing at nothing.
    if (!found || found.id === ownerOf(account).id) return refused('账户所有者的认证不能删除');
    // `find` searches this same list, so indexOf finds the object and the splice removes exactly
    // one entry.
    all.splice(all.indexOf(found), 1);
    return { ...done, msg: '删除成功' };
  },

  /** The certifications whose person or company can become the owner of the account. */
  'user_main/renzheng_bgsyz': (_, __, { account }) => {
    const owner = ownerOf(account);
    const approved = certificationsOf(account).filter(({ state }) => state === 'approved');
    // Follows the same rule as the list: the company name wins over the person's.
    const nameOf = ({ company, name }: Certification) => company || name;
    return {
      ...done,
      sm: approved.filter(({ id }) => id === owner.id).map(nameOf)[0] ?? '',
      bgcs: owner.changesLeft,
      data: approved
        .filter(({ id }) => id !== owner.id)
        .map((each) => ({ id: each.id, xm: nameOf(each), is_gq: each.kind === '2' ? 1 : 0 })),
    };
  },

  'user_main/renzheng_gaibd': (_, form, { account }) => {
    const owner = ownerOf(account);
    const found = find(account, form);
    if (form.chkagreement !== '1') return refused('请同意《账户所有者变更服务协议》');
    if (found?.state !== 'approved') return refused('请选择变更者');
    if (owner.changesLeft === 0) return refused('您的账户已不能变更账户所有者');
    // Uses up one change. With the initial count of 1, a second request is refused by the check
    // above.
    Object.assign(owner, { id: found.id, changesLeft: owner.changesLeft - 1 });
    return { ...done, msg: '变更成功' };
  },

  'user_main/renzheng_sj': (_, __, { account: { phone, name } }) => ({
    ...done,
    rz: phone ? 1 : 0,
    sj: hidden(phone),
    user: name,
  }),
  'user_main/renzheng_sj_sms': () => ({ ...done, msg: '验证码已发送' }),
  'user_main/renzheng_sj_set': (_, { sjhm = '', code }, { account }) => {
    if (code !== CODE) return refused('手机验证码错误');
    account.phone = sjhm;
    return { ...done, msg: '手机认证成功' };
  },

  'user_main/renzheng_sj_dl': (_, { kq }, { account }) => {
    // Any value other than 1, even a missing one, switches this off.
    account.phoneSignsIn = kq === '1';
    return { ...done, msg: account.phoneSignsIn ? '短信登录已开启' : '短信登录已关闭' };
  },
};
