import { answerTicket } from '#/api/help';
import { t } from '#/base/i18n';
import type { Infer } from '#/base/record';
import { page, PageLogic } from '#/navigation';
import { action, state } from '#/state';
import { Card, FieldRow, FormPage, showAnswer, showConfirm, Text } from '#/ui';
import type { TicketParams } from './params';
import { ticketFiles } from './ticket_files';
import { TicketFilesCard } from './ticket_files_card';
import { ticketFormSpec } from './ticket_forms';

interface Args {
  /** The ticket's id. */
  readonly data: string;
  /** Only `title` is used. It is the type of the ticket. */
  readonly params?: Infer<typeof TicketParams>;
}

/** Adds a message to a ticket. */
export class TicketAddCommentLogic extends PageLogic<Args> {
  @state accessor text = '';
  private readonly typeName = this.args.params?.title ?? '';
  readonly files = ticketFiles(this, this.typeName, filesOf(this.typeName));

  @action async submit(): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('您是否确定提交？')))) return;
    const { text, files } = this;
    const reply = await this.whileOpen(answerTicket)(this.args.data, {
      nr: text.trim(),
      fujian: files.paths,
    });
    showAnswer(reply);
    if (reply.code === 1) this.close();
  }
}

/** Returns which files can be attached: the same as in a new ticket of this type. */
const filesOf = (name: string) => ticketFormSpec({ name, bt: '', mb: '', isbd: [] }).attachments;

export default page(TicketAddCommentLogic, function TicketAddCommentPage({ logic }) {
  return (
    <FormPage title={t('追加留言')} submit={{ text: t('提交'), onTap: () => logic.submit() }}>
      <Card>
        <FieldRow
          of={logic}
          field="text"
          kind="text"
          label={t('详细描述')}
          placeholder={t('请详细描述您遇到的问题')}
          lines={10}
        />
        <Text size={12} tone="error">
          * {t('如果是域名问题请一定要说明哪个域名')}
        </Text>
      </Card>
      <TicketFilesCard of={logic.files} />
    </FormPage>
  );
});
