/**
 * The ways to transfer domains out, in the order of the tabs. The server identifies each way by its text `fs`.
 */
export const OUT_WAYS = [
  {
    kind: 'fast',
    name: '快速转出',
    fs: '快速转出',
    question: '什么是快速转出？',
    answer: [
      '快速转出申请后您只需要等待，我们系统会自动将域名转入到新的注册商，转入成功后将域名PUSH到您的该注册商账户，给您节省了很多时间。',
      '申请快速转出大部分您需要支付域名转入费用，转入成功后域名会续费1年[特殊情况除外]，所付费用相当于域名续费1年的费用。',
      '这个需要根据域名原[所在]注册商决定，部分注册商可以半天内完成转出。',
    ],
  },
  {
    kind: 'normal',
    name: '普通转出',
    fs: '转出',
    question: '什么是普通转出？',
    answer: [
      '普通转出全程获取转移密码，转入域名全程需要您自行操作，非常费时间，并且普通转出域名一般都需要7天时间。',
    ],
  },
  {
    kind: 'origin',
    name: '转入原注册商',
    fs: '转入原注册商',
    question: '什么是转入原注册商？',
    answer: ['域名转入注册商，是指把域名转入到，您在该域名注册商处的账号内(如果没有，需要您自行注册账号)'],
  },
] as const;
export type OutWay = (typeof OUT_WAYS)[number];
