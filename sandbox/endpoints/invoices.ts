/*
 * Simulates invoice applications and the companies that a user may request invoices for. Both are
 * lists per account that the handlers change in place, newest entry first. An application is
 * checked against the approved companies and the remaining amount, then added, which lowers that
 * amount for the next request. Cancelling it gives the amount back.
 */
import { between, filterRows, oneOf } from '../conditions';
import { done, type Form, pageOf, refused } from '../reply';
import { type Account, DAY, formatTime, lazyState, type World } from '../world';
import type { Endpoint } from './index';

/** An application for an invoice. `yuan` is its amount. */
interface Invoice {
  readonly id: number;
  readonly at: number;
  readonly to: string;
  readonly yuan: number;
  /** The fields of the application, as the app has sent them. */
  readonly form: Form;
  /**
   * A key of `STATES`. It decides whether the amount counts in `leftOf` and whether the user can
   * still cancel, which needs 0.
   */
  state: number;
  number?: string;
  remark?: string;
}

/** A company that has allowed the account to request invoices for it. */
interface Entrustment {
  readonly id: number;
  readonly at: number;
  readonly form: Form;
  /**
   * 0 is waiting, 1 is approved and 2 is refused. Only 1 lets the user request invoices for the
   * company.
   */
  state: 0 | 1 | 2;
}

/**
 * The codes are also sent to the app as filter choices by 'user_main/v_fp_list', so a new state
 * appears there too.
 */
const STATES: Readonly<Record<number, string>> = {
  0: '待处理',
  1: '已开票',
  2: '已拒绝',
  3: '已取消',
  9: '处理中',
};
const KINDS: Readonly<Record<string, string>> = { 0: '增值税普通发票', 1: '增值税专用发票' };

/**
 * Sample data, but its keys also have a job: `faultOf` requires each of them for a special invoice
 * (`fplx` 1). Adding a key here makes one more field mandatory.
 */
const COMPANY = {
  gssbh: '91310000SANDBOX168',
  gsdizhi: '上海市浦东新区沙盒路168号',
  gsdh: '021-16816816',
  yinhang: '沙盒银行上海分行',
  yinhangzh: '6222000016816816',
};

/**
 * One sample for each state, newest first. For example, `i` 2 has state 1: an issued special
 * invoice to a company, 900 yuan, 13 days old. That is why only this entry carries the company
 * fields.
 */
export const invoicesOf = lazyState(({ holder, email }: Account): Invoice[] =>
  [0, 9, 1, 2, 3].map((state, i) => ({
    id: 7000 - i,
    at: Date.now() - (i * 6 + 1) * DAY,
    to: i === 2 ? '沙盒网络有限公司' : holder,
    yuan: 300 * (i + 1),
    form: { fplx: i === 2 ? '1' : '0', emaildz: email, dh: '13800000168', ...(i === 2 && COMPANY) },
    state,
    ...(state === 1 && { number: '24312000000168168168' }),
    ...(state === 2 && { remark: '纳税人识别号有误，请核对后重新申请。' }),
  })),
);

/**
 * The samples with ids 800 and 797 are approved, 799 is waiting and 798 is refused. `COMPANY` is
 * spread first so that each sample's own account number replaces the shared one.
 */
export const entrustmentsOf = lazyState((): Entrustment[] =>
  ([1, 0, 2, 1] as const).map((state, i) => ({
    id: 800 - i,
    at: Date.now() - (i * 9 + 2) * DAY,
    form: {
      ...COMPANY,
      gsmc: ['沙盒网络有限公司', '云启科技有限公司', '蓝海商贸有限公司', '沙盒商贸有限公司'][i]!,
      gshm: `9131000${i}SANDBOX168`,
      yinhangzh: `622200001681681${i}`,
    },
    state,
  })),
);

/** The sum of all payments for which the user can request invoices, in yuan. */
const TURNOVER = 12_000;
/**
 * Refused (2) and cancelled (3) applications don't use up the turnover. With the untouched
 * samples, 300, 600 and 900 count but 1200 and 1500 don't, which leaves 12000 - 1800 = 10200.
 */
const leftOf = (account: Account): number =>
  invoicesOf(account).reduce(
    (left, { state, yuan }) => ([2, 3].includes(state) ? left : left - yuan),
    TURNOVER,
  );

/**
 * The type of the account: 1 company, 2 person. The sandbox treats each account with a certified owner as a company.
 */
const kindOf = ({ holder }: Account) => (holder ? 1 : 2);

/**
 * `id` and `gssbh` have to follow the spread, because the form can contain fields with these
 * names. The company's own tax number is in `gshm`; the samples also carry the shared `gssbh`,
 * which must not win.
 */
const headerOf = ({ id, form }: Entrustment) => ({
  ...form,
  id,
  gssbh: form.gshm,
  last: { dh: '13900000168' },
});

/**
 * Used both to offer companies and to check the chosen one, so a waiting or refused company is
 * rejected even if its id is sent.
 */
const approvedOf = (account: Account) => entrustmentsOf(account).filter(({ state }) => state === 1);

/** Returns why the application for an invoice is refused. Undefined if the application is valid. */
function faultOf(account: Account, form: Form): string | undefined {
  const { qian = '', dh, emaildz = '', fplx, fpnr, yhlx, gssbh } = form;
  // Accepts whole yuan above zero without leading zeros: "300" passes, while "0", "050" and "1.5"
  // don't. The comparison below and the stored amount rely on this.
  if (!/^[1-9]\d*$/.test(qian)) return '请输入申请金额';
  if (Number(qian) > leftOf(account)) return '申请金额超过可开票金额';
  if (!/^\S+@\S+$/.test(emaildz)) return '邮箱地址格式错误';
  if (!dh || fpnr !== '2') return '请填写联系电话';
  if (yhlx === '1' && !gssbh) return '请输入纳税人识别号';
  if (fplx === '1' && Object.keys(COMPANY).some((name) => !form[name])) return '请完善开票信息';
  return undefined;
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/v_fapiao': (_, __, { account }) => {
    // The newest application, because new ones are added at the front. With an empty list, `last`
    // is undefined and the reply simply has no phone number.
    const [last] = invoicesOf(account);
    const data = {
      zong: leftOf(account).toFixed(2),
      lx: kindOf(account),
      lx_txt: kindOf(account) === 1 ? '企业用户' : '个人用户',
      rzid: account.uid,
      tt: account.holder,
      emaildz: account.email,
      last: { ...COMPANY, dh: last?.form.dh },
      last2: COMPANY,
    };
    return { ...done, data };
  },

  'user_main/v_fapiaowt': (_, __, { account }) => {
    const tt = approvedOf(account).map(headerOf);
    return { ...done, data: { zong: leftOf(account).toFixed(2), emaildz: account.email, tt } };
  },

  'user_main/p_fapiao': (world, form, { account }) => {
    const { sqtt, gsid, qian } = form;
    const company = approvedOf(account).find(({ id }) => String(id) === sqtt);
    // With `sqtt`, the invoice goes to an approved company with that id. Without it, `gsid` has to
    // be the user's own `uid`, which 'user_main/v_fapiao' sends as `rzid`.
    if (sqtt ? !company : gsid !== String(account.uid)) return refused('发票抬头有误，请刷新后重试');
    const fault = faultOf(account, form);
    if (fault) return refused(fault);
    const to = company?.form.gsmc ?? account.holder;
    const invoice = { id: world.newId(), at: Date.now(), to, yuan: Number(qian), form, state: 0 };
    invoicesOf(account).unshift(invoice);
    return { ...done, msg: '申请成功，请等待审核' };
  },

  'user_main/v_fp_list': () => {
    // Swaps code and name and makes one object per choice: the entry 1: '已开票' becomes { '已开票': '1'
    // }.
    const labels = (names: Readonly<Record<string, string>>) =>
      Object.entries(names).map(([code, name]) => ({ [name]: code }));
    return { ...done, data: { fplx: labels(KINDS), zt: labels(STATES) } };
  },

  'user_main/fapiao_list': (_, form, { account }) => {
    const found = filterRows(invoicesOf(account), form, {
      sou: ({ to }, words) => to.includes(words),
      fplx: oneOf(({ form: { fplx = '0' } }) => fplx),
      zt: oneOf(({ state }) => state),
      sj: between(({ at }) => at),
    });
    // The stored form is renamed to `said` because `form` is already the current request. States 1
    // and 2 count as finished and show a time one day after the application.
    return pageOf(found, form, ({ id, at, to, yuan, state, number = '', remark = '', form: said }) => ({
      id,
      uid: account.uid,
      taitou: to,
      qian: String(yuan),
      sj: formatTime(at),
      oksj: [1, 2].includes(state) ? formatTime(at + DAY) : '',
      zt: state,
      zt_txt: STATES[state],
      fplx: said.fplx,
      fplxtxt: KINDS[said.fplx ?? '0'],
      fpnr: '信息服务费',
      piaohao: number,
      beizhu: remark,
      gssbh: said.gssbh,
      dh: said.dh,
      yxdz: said.emaildz,
      youbian: said.emaildz,
    }));
  },

  'user_main/fp_quxiao': (_, { id }, { account }) => {
    const invoice = invoicesOf(account).find((each) => String(each.id) === id);
    // An unknown id gives undefined here, so it gets the same refusal as an application that is no
    // longer waiting.
    if (invoice?.state !== 0) return refused('该申请已在处理，无法取消');
    invoice.state = 3;
    return { ...done, msg: '申请已取消' };
  },

  'user_main/fapiaowt_up': (world: World, { zd = '', ...files }) =>
    files[zd] ? { ...done, data: `upload/${world.newId()}_${files[zd]}` } : refused('请选择图片'),

  'user_main/p_fapiaowt': (world, form, { account }) => {
    const needed = ['gsmc', 'gshm', 'yinhang', 'yinhangzh', 'gsdizhi', 'gsdh'];
    if (needed.some((name) => !form[name])) return refused('请完善单位信息');
    // 'user_main/fapiaowt_up' returns paths with this prefix, so both photos have to be uploaded
    // before the form is sent.
    if (['zmtu1', 'zmtu2'].some((name) => !form[name]?.startsWith('upload/')))
      return refused('请上传证件照片');
    entrustmentsOf(account).unshift({ id: world.newId(), at: Date.now(), form, state: 0 });
    return { ...done, msg: '提交成功，请等待审核' };
  },

  'user_main/g_fapiaowt_list': (_, form, { account }) => {
    const found = filterRows(entrustmentsOf(account), form, { zt: oneOf(({ state }) => state) });
    // The submitted fields come first so that they can't replace the real `id`, time and state.
    return pageOf(found, form, ({ id, at, form: company, state }) => ({
      ...company,
      id,
      sj: formatTime(at),
      zt: String(state),
      shsm: state === 2 ? '委托授权书未加盖公章，请重新上传。' : '',
    }));
  },
};
