import { done, refused } from '../../reply';
import type { OpenEndpoint } from '../index';

/** The explanations on the app's pages: title and HTML text, by the name that the app requests. */
const TEXTS: Readonly<Record<string, readonly [title: string, text: string]>> = {
  lxjjsm: ['', '格式1：域名<br>例如：abc.com<br>格式2：域名|最高预算<br>例如：abc.com|888'],
  plfqxf: [
    '放弃续费说明',
    '1. 放弃续费后域名不再自动续费，到期后将被释放。<br>2. 到期前可以随时取消放弃续费。',
  ],
  plzr: [
    '操作必读',
    '1. 转入前请解除域名锁定，并向原注册商索取转移密码。<br>2. 注册或转移不满60天的域名无法转入。',
  ],
  mbgh: [
    '过户说明',
    '1. 过户后域名所有者变为模板中的联系人或企业。<br>2. 过户提交后需要等待注册局处理，期间域名无法转出。',
  ],
  fqjhym: [
    '域名交换规则',
    '1. 交换成功后域名立即转移，无法撤销。<br>2. 请自行核实对方域名的状态。<br>3. 服务费=双方域名总数量*5，最低10元，最高100元，由发起方承担。',
  ],
  ykjkjgmsm: [
    '',
    '格式1：域名<br>例如：abc.com<br>格式2：域名|砍价价格<br>例如：abc.com|888<br>格式3：域名|砍价价格|备注<br>例如：abc.com|888|诚心购买',
  ],
  jcbaohu: [
    '操作保护说明',
    '1. 开启操作保护后，域名转出、PUSH、修改解析等敏感操作需先验证您的身份。<br>2. 请妥善保管您的密保答案与动态码。',
  ],
  zfbqy: [
    '支付宝签约说明',
    '1. 签约的支付宝账号须与账户所有者实名一致。<br>2. 签约成功后，带价PUSH的款项可直接付至该支付宝账号。',
  ],
  plxf: ['批量续费说明', '1. 续费成功后无法退款。<br>2. 已过赎回期的域名无法续费。'],
  wystj: [
    '操作规则',
    '1. 每次出价扣除300积分，不可退还。<br>2. 域名须在一口价出售中，排名靠前的域名展示在推荐位。',
  ],
  tjcsymb: ['添加说明', '1. 模板审核通过后即可使用。<br>2. 请勿在代码中包含违规内容。'],
  xyed: [
    '本站信用额度规则',
    '<font color="#1F70EB">一、申请条件：</font><br>1. 账户已完成实名认证。<br>2. 账户内没有超时未归还的额度。<br><br><font color="#1F70EB">二、归还：</font><br>1. 请务必在24小时内归还。<br>2. 超过24小时，每小时按申请金额的<font color="red">0.1%</font>收取服务费。<br><font color="#1F70EB">三、其它：</font><br>如有疑问，请查看<a href="help/33.htm">常见问题</a>。',
  ],
  csysz: [
    '设置说明',
    '1. 开通后，访客打开您的域名将看到出售页。<br>2. 您也可以<a href="/user/#/chushouye_add">添加自己的模板</a>。',
  ],
};

/** The payment channels of the Sorvi app. They aren't page texts, but the app requests them from the same path. */
const CHANNELS = {
  alipayChannels: [
    { payChannelId: '17', payChannelName: '支付宝（大陆）' },
    { payChannelId: '18', payChannelName: '支付宝（香港）' },
  ],
  digitalChannels: [
    { payChannelId: '31', payChannelName: 'USDT-TRC20' },
    { payChannelId: '32', payChannelName: 'USDT-ERC20' },
  ],
};

/** The update log of the app, newest version first. */
const VERSIONS = [
  { version: '1.0.0', date: '2026-12-20', content: '1. 新增域名经纪\n2. 修复已知问题' },
  { version: '0.9.3', date: '2026-11-02', content: '1. 竞价大厅更流畅\n2. 优化批量续费' },
  { version: '0.9.0', date: '2026-09-15', content: '首次发布' },
];

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'app/get_pagejson': (_, { lx = '' }) => {
    if (lx === 'zftd') return { ...done, data: CHANNELS };
    if (lx.startsWith('androidbb')) return { ...done, data: VERSIONS };
    if (lx === 'ymzcyhbl') return { ...done, data: '0.2' };
    const [bt, sm] = TEXTS[lx] ?? [];
    return sm
      ? { ...done, data: { bt, sm } }
      : refused(`the sandbox has no "${lx}" in endpoints/page_texts.ts`);
  },
};
