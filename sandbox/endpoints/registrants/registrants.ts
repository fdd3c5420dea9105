/*
 * Manages the registrant templates of an account: their details and approval, the default
 * template, the verified e-mail addresses and the copies at other registrars. The templates are in
 * `account.templates`. Lazy state adds the details and copies to a template, and the default id
 * and the addresses to an account; the handlers change this state in place. A new template must
 * pass `faultOf`, starts in state 0 and is approved by a listing, after which it can become the
 * default. Domains refer to their template by its id.
 */
import { filterRows } from '../../conditions';
import { done, type Form, pageOf, refused, type Reply } from '../../reply';
import { type Account, type Domain, formatTime, lazyState, type World } from '../../world';
import { certificationsOf } from '../certification';
import type { Endpoint, OptionTable } from '../index';
import { OUTSIDE } from '../transfers/registrar_accounts';

type Template = Account['templates'] extends Map<number, infer Own> ? Own : never;

const STATES = { 0: '审核中', 1: '已审核', 2: '审核未通过' } as const;

interface Details {
  state: keyof typeof STATES;
  readonly email: string;
  readonly country: string;
  readonly province: string;
  readonly city: string;
  readonly address: string;
  readonly postcode: string;
  readonly phone: string;
  readonly at: number;
}

/**
 * Creates the details of a template on first use: template 3 is rejected, others are approved. For
 * a new template, 'user_ym/mb_add' overwrites these values at once. Template 2 gets a time 1.8e10
 * ms ago, about 208 days.
 */
const detailsOf = lazyState(({ id }: Template): Details => ({
  state: id === 3 ? 2 : 1,
  email: id === 2 ? 'office@sandbox.example' : 'trader@sandbox.example',
  country: 'CN',
  province: '浙江',
  city: '杭州',
  address: '西湖区文三路,168号',
  postcode: '310012',
  phone: '+86.138-00000168',
  at: Date.now() - id * 9e9,
}));

/** The id of the account's default template, and the e-mail addresses that the user has verified. */
const registrantsOf = lazyState(({ email }: Account) => ({
  chosen: 1,
  emails: [email, 'office@sandbox.example'],
}));

/** Returns the registrant template for domains without a template of their own. Undefined if the account has none. */
export const defaultTemplateOf = (account: Account): Template | undefined =>
  account.templates.get(registrantsOf(account).chosen);

const NONE = refused('模板不存在');
/**
 * Searches the account's own map, so the id of another account's template finds nothing. A missing
 * id becomes NaN, with the same result.
 */
const own = ({ templates }: Account, { id }: Form): Template | undefined => templates.get(Number(id));

/** The states of a template's copy at another registrar. Codes above 1000 mean that there is no copy yet. */
const COPIES = {
  1: '处理中',
  3: '已完成',
  5: '添加失败',
  1002: '未添加',
  1003: '未添加',
  1004: '未添加',
} as const;
interface Copy {
  state: keyof typeof COPIES;
  at: number;
}
const PLACES = [...OUTSIDE.map(({ mc }) => mc), '远山域名', '江南数据', '东海网络'];
/**
 * Pairs names and states by position: the first registrar gets 3, the second 1. There are six
 * states and three fixed names in `PLACES`, so `OUTSIDE` can have at most three entries. A seventh
 * name would get an undefined state.
 */
const copiesOf = lazyState((template: Template) => {
  const states = [3, 1, 5, 1002, 1003, 1004] as const;
  const at = detailsOf(template).at;
  return new Map(PLACES.map((name, i): [string, Copy] => [name, { state: states[i]!, at }]));
});

/**
 * Changes the state of a template's copy. `to` takes the copy and returns its new state. If the copy can't change now,
 * `to` returns undefined, and the request is refused.
 */
function move(account: Account, form: Form, to: (copy: Copy) => Copy['state'] | undefined): Reply {
  const template = own(account, form);
  const copy = template && copiesOf(template).get(form.zcs ?? '');
  const state = copy && to(copy);
  // No code in `COPIES` is 0, so `!state` means that `to` returned undefined. An unknown template
  // or registrar also ends here.
  if (!copy || !state) return refused('当前状态不能操作');
  Object.assign(copy, { state, at: Date.now() });
  return { ...done, msg: '操作成功' };
}

/** Returns what is wrong with the form for a new template, or undefined. */
function faultOf(world: World, account: Account, form: Form): string | undefined {
  const { mbmc = '', lxrid, gsid, email = '', dizhi = '', dianhua3 } = form;
  // The address fields that can't be empty depend on the app that sends the form.
  const place =
    form.kv_app_name === 'sorvi' ? ['guojia', 'sheng', 'shi', 'youbian'] : ['sheng', 'shi', 'dianhua2'];
  if (!world.pictures.accepts(form.re_yzm)) return '验证码错误';
  if (form.chkagreement !== '1') return '请先同意服务协议';
  if (mbmc.length < 3 || mbmc.length > 50) return '模板名称长度为3-50个字符';
  if ([...account.templates.values()].some(({ name }) => name === mbmc)) return '模板名称已存在';
  const { gr, qy } = holdersOf(account);
  if (!gr.some(({ id }) => id === lxrid)) return '请选择联系人';
  // `gsid` is optional. Without it, the template is for a person.
  if (gsid && !qy.some(({ id }) => id === gsid)) return '请选择企业';
  if (!registrantsOf(account).emails.includes(email)) return '邮箱未验证';
  if (!dizhi.includes(',') || !dianhua3 || place.some((name) => !form[name])) return '请填写完整的地址和电话';
  return undefined;
}

/**
 * Returns the possible holders of a template: persons in `gr`, companies in `qy`. Approved
 * certifications count as persons. If certification 1 is among them, person 901 and company 902
 * are added; otherwise there is no company to choose. The ids are strings, because `faultOf`
 * compares them with form values by `===`.
 */
function holdersOf(account: Account) {
  const certified = certificationsOf(account).filter(({ state }) => state === 'approved');
  const persons = certified.map(({ id, name }) => ({ id: String(id), name, sfz_isdq: 0 }));
  const isNew = !certified.some(({ id }) => id === 1);
  if (isNew) return { gr: persons, qy: [] };
  return {
    gr: [...persons, { id: '901', name: '沙老盒', sfz_isdq: 1 }],
    qy: [{ id: '902', name: '沙盒网络有限公司', qy_isdq: 0 }],
  };
}

const emailsOf = (account: Account) => ({ email: account.email, rzyx: registrantsOf(account).emails });

export const tables: Readonly<Record<string, OptionTable>> = {
  rz: (account) => ({ ...holdersOf(account), ...emailsOf(account) }),
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** Lists the templates. New templates are approved after they have been listed once. */
  'user_ym/mb_list': (_, form, { account }) => {
    const found = filterRows(account.templates.values(), form, {
      sou: ({ name }, words) => name.includes(words),
    });
    // A Map keeps the order of insertion, so `reverse` puts the template added last at the top.
    // The page is built before the approval below, so a new template still appears with state 0 in
    // this reply.
    const page = pageOf(found.reverse(), form, (template) => {
      const { id, name, company, holder } = template;
      const { state, email, at } = detailsOf(template);
      return {
        id,
        mbmc: name,
        lx: company ? '企业' : '个人',
        xm: holder,
        email,
        zt: state,
        zt_txt: STATES[state],
        mr: id === registrantsOf(account).chosen ? '是' : '否',
        sj: formatTime(at),
      };
    });
    // Approves the new templates that match the filter, including those on other pages.
    for (const details of found.map(detailsOf)) if (details.state === 0) details.state = 1;
    return page;
  },

  'user_ym/mb_del': (_, form, { account }) => {
    const template = own(account, form);
    if (!template) return NONE;
    // Keeps `chosen` from pointing to a deleted template, which would leave the account without a
    // default.
    if (template === defaultTemplateOf(account)) return refused('默认模板不能删除');
    account.templates.delete(template.id);
    return { ...done, msg: '删除成功' };
  },

  'user_ym/mb_setmr': (_, form, { account }) => {
    const template = own(account, form);
    if (!template) return NONE;
    // A new template has to be listed first, because the listing changes its state from 0 to 1.
    if (detailsOf(template).state !== 1) return refused('模板未通过审核，不能设为默认');
    registrantsOf(account).chosen = template.id;
    return { ...done, msg: '设置成功' };
  },

  'user_ym/mb_ymsl': (world, form, { account }) => {
    const domains = world.domainsOf(account).filter(({ template }) => template === Number(form.id));
    return { ...done, count: domains.length };
  },

  'user_ym/mb_xq': (_, form, { account }) => {
    const template = own(account, form);
    if (!template) return NONE;
    const { id, name, company, holder } = template;
    const { state, email, country, province, city, address, postcode, phone, at } = detailsOf(template);
    // `holder` is the name of the company or of the person, depending on `company`. For a company,
    // the contact `lxr` is therefore the holder of the account.
    const data = {
      id,
      mbmc: name,
      lx: company ? '企业' : '个人',
      zt: state,
      zt_txt: STATES[state],
      mr: template === defaultTemplateOf(account) ? '是' : '否',
      qymc: company ? holder : '',
      lxr: company ? account.holder : holder,
      email,
      email_zt: id === 2 ? 0 : 1,
      guojia: country,
      sheng: province,
      shi: city,
      dizhi: address,
      youbian: postcode,
      dianhua: phone,
      sj: formatTime(at),
    };
    return { ...done, data };
  },

  'user_ym/mb_wblist': (_, { id = '', ...form }, { account }) => {
    const template = own(account, { id });
    if (!template) return NONE;
    // In states above 1000 there is no copy yet, so `info` stays empty.
    return pageOf(filterRows(copiesOf(template), form), form, ([zcs, { state, at }]) => ({
      zcs,
      zt: state,
      zt_txt: COPIES[state],
      info: state < 1000 ? template.name : '',
      sj: formatTime(at),
    }));
  },
  'user_ym/mb_wbadd': (_, form, { account }) =>
    move(account, form, ({ state }) => (state > 1000 ? 1 : undefined)),
  'user_ym/mb_wbsx': (_, form, { account }) =>
    move(account, form, ({ state }) => {
      // `fs` 0 completes a copy in progress; other values retry a failed one. A copy can go from
      // 1002 to 1 with 'user_ym/mb_wbadd' and then to 3 here. A failed copy goes from 5 back to 1
      // first.
      if (form.fs === '0') return state === 1 ? 3 : undefined;
      return state === 5 ? 1 : undefined;
    }),

  'user_ym/mb_add': (world, form, { account }) => {
    const fault = faultOf(world, account, form);
    if (fault) return refused(fault);
    const { gr, qy } = holdersOf(account);
    const company = qy.find(({ id }) => id === form.gsid);
    // A chosen company takes precedence over the person. The `!` relies on `faultOf`, which has
    // already found `lxrid` in the same list.
    const holder = (company ?? gr.find(({ id }) => id === form.lxrid)!).name;
    const template = { id: world.newId(), name: form.mbmc!, holder, company: !!company };
    account.templates.set(template.id, template);
    // Replaces the values that `detailsOf` has just created. Without a country code, `dianhua2`
    // 571 and `dianhua3` 8888 give the phone number '+86.571-8888'.
    Object.assign(detailsOf(template), {
      state: 0,
      email: form.email,
      country: form.guojia ?? 'CN',
      province: form.sheng,
      city: form.shi,
      address: form.dizhi,
      postcode: form.youbian,
      phone: `+${form.dianhua1 || 86}.${form.dianhua2 ? `${form.dianhua2}-` : ''}${form.dianhua3}`,
      at: Date.now(),
    });
    return { ...done, msg: '添加成功，请等待审核' };
  },

  /** Sends a verification e-mail. The sandbox marks the address as verified at once. */
  'user_ym/mb_emailyz': (_, { email = '' }, { account }) => {
    const { emails } = registrantsOf(account);
    if (!email.includes('@')) return refused('邮箱格式不正确');
    if (emails.includes(email)) return { ...done, zt: 1, msg: '该邮箱已验证' };
    // `faultOf` reads the same array, so a new template can use the address right away.
    emails.push(email);
    return { ...done, zt: 0, msg: '验证邮件已发送，请前往邮箱点击链接完成验证' };
  },
  'user_ym/cha_rzemail': (_, __, { account }) => ({ ...done, data: emailsOf(account) }),
  'user_ym/del_rzemail': (_, { email = '' }, { account }) => {
    const { emails } = registrantsOf(account);
    // Must come before `splice`: for an unknown address `indexOf` returns -1, and `splice(-1, 1)`
    // would remove the last address in the list.
    if (!emails.includes(email)) return refused('邮箱不存在');
    emails.splice(emails.indexOf(email), 1);
    return { ...done, msg: '删除成功' };
  },
  /** Changes the registrant of the domain `ym`, or of several domains: `ym[0]`, `ym[1]` and so on. */
  'user_ym/mb_gh': (world, form, { account }) => {
    const template = account.templates.get(Number(form.mbid));
    if (!template) return refused('请选择模板');
    // Serves requests for one domain and for several. Setting `busy` makes a second change fail as
    // long as the first is in progress.
    const give = (domain: Domain) => {
      if (domain.busy) return refused('域名正在处理中');
      Object.assign(domain, { template: template.id, busy: 'registrant' });
      return { ...done, msg: '过户已提交' };
    };
    if (!form.ym) return world.answerForEach(account, form, give);
    const domain = world.ownDomain(account, form.ym);
    return domain ? give(domain) : refused('域名不在您的账号下');
  },
};
