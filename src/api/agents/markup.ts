import { type Infer, int, orEmpty, record, text, texts } from '#/base/record';
import { call } from '../call';
import { answerWith, ServerAnswer } from '../replies';

/** What an agent adds to fixed prices until `dqsj`: `qian` percent with `fs` "1", yuan with "2", nothing with `code` -1. */
export const Markup = record({ fs: text, qian: text, code: int, dqsj: text });
export type Markup = Infer<typeof Markup>;

/** The same, if there is any, and the accounts that it doesn't hold for. */
export const MarkupSettings = record({ mr: Markup, pcuid: texts });

/** Refused with a code above -100 when the account has no such service. */
export const getMarkupSettings = call('user_agent/huo_jiage', {
  quiet: true,
  returnRefusal: true,
  fields: () => ({ fs: '2' }),
  reply: answerWith(orEmpty(MarkupSettings)).parse,
});

export const setMarkup = call('user_agent/set_jiage', {
  idempotencyKey: 'repeatable',
  fields: (markup: Pick<Markup, 'qian' | 'fs'>, pcuid: readonly string[]) => ({
    qian: markup.qian,
    fs: markup.fs,
    lx: '2',
    pcuid: pcuid.join(','),
  }),
  reply: ServerAnswer.parse,
});
