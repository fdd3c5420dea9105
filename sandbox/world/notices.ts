import { DAY } from './time';

const NEWEST = [
  '关于元旦假期客服与财务结算安排的通知',
  '部分后缀续费价格将于下月起调整',
  '<b>抢注</b>通道升级完成',
  '双拼域名专场竞价即将开始',
  '关于防范冒充客服诈骗的提醒',
  '中文域名实名资料补充说明',
];

/** The notices of the website, newest first. The id is also the file name of the notice's page. */
export const notices = Array.from({ length: 46 }, (_, i) => ({
  id: String(2046 - i),
  title: NEWEST[i] ?? `第 ${46 - i} 期域名交易周报`,
  at: Date.now() - (i * 2 + 1) * DAY,
}));
