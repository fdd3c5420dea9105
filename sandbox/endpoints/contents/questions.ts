import { filterRows, matchesWords } from '../../conditions';
import { done, pageOf, refused } from '../../reply';
import { DAY, formatTime } from '../../world';
import type { Endpoint, OpenEndpoint } from '../index';

const QUESTIONS = [
  '域名如何<font color="red">实名认证</font>？',
  '如何修改域名的DNS？',
  '域名到期后多久可以赎回？',
  '什么是操作保护？',
  '如何把域名转入本站？',
  '竞价得标后多久要付款？',
  '一口价域名如何购买？',
  '充值多久可以到账？',
  '如何申请发票？',
  '域名被墙了怎么办？',
  '如何开通微信提醒？',
  '忘记密码怎么办？',
];

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'help/list': (_, { app: __, ...form }) => {
    const questions = QUESTIONS.map((bt, at) => ({
      id: 100 + at,
      bt,
      sj: formatTime(Date.now() - at * DAY),
    }));
    const found = filterRows(questions, form, { key: ({ bt }, words) => matchesWords(bt, words) });
    return pageOf(found, form, (question) => question);
  },
};

const MANAGERS = [
  { uid: '88', xm: '小沙', qq: '800168168' },
  { uid: '89', xm: '小盒', qq: '800168169' },
];

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/kfjl_list': () => ({ ...done, data: MANAGERS }),
  'user_main/kfjl_set': (_, { kefuid }) =>
    ['1', ...MANAGERS.map(({ uid }) => uid)].includes(kefuid!) ? done : refused('客服经理不存在'),
};
