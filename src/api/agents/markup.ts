import { always, int, type Of, record, text, texts } from '#/base/record';
import { call } from '../call';
import { resp, RespBase } from '../replies';

/** What an agent adds to fixed prices until `dqsj`: `qian` percent with `fs` "1", yuan with "2", nothing with `code` -1. */
export const HuoJiageMr = record({ fs: text, qian: text, code: int, dqsj: text });
export type HuoJiageMr = Of<typeof HuoJiageMr>;

/** The same, if there is any, and the accounts that it doesn't hold for. */
export const HuoJiageInfoData = record({ mr: HuoJiageMr, pcuid: texts });
export type HuoJiageInfoData = Of<typeof HuoJiageInfoData>;

/** Refused with a code above -100 when the account has no such service. */
export const getHuoJiageInfo = call('user_agent/huo_jiage', {
  quiet: true,
  mayRefuse: true,
  fields: () => ({ fs: '2' }),
  reply: resp(always(HuoJiageInfoData)).of,
});

export const doSetJiage = call('user_agent/set_jiage', {
  fields: (markup: Pick<HuoJiageMr, 'qian' | 'fs'>, pcuid: readonly string[]) => ({
    qian: markup.qian,
    fs: markup.fs,
    lx: '2',
    pcuid: pcuid.join(','),
  }),
  reply: RespBase.of,
});
