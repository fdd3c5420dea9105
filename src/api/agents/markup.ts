import { editableAmount, type Infer, int, orEmpty, record, text, texts } from '#/base/record';
import { call } from '../call';
import { answerWith, ServerAnswer } from '../replies';

/**
 * The markup that an agent adds to fixed prices. `qian` is a percentage if `fs` is "1", and an amount in yuan if `fs`
 * is "2". `code` is -1 if the agent hasn't paid for the markup service. `dqsj` is the time when this service ends.
 */
export const Markup = record({ fs: text, qian: editableAmount, code: int, dqsj: text });
export type Markup = Infer<typeof Markup>;

/**
 * `mr` is the markup, or null if the agent hasn't set a markup. The markup doesn't apply to the accounts in `pcuid`.
 */
export const MarkupSettings = record({ mr: Markup, pcuid: texts });

/**
 * Returns the agent's markup. If the agent hasn't paid for the markup service, returns a refusal with a code from -99
 * to 0. A refusal with a lower code is an error.
 */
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
