/*
 * Edits one draft order and hands the result back to the page that opened it. The order arrives as
 * `args`. A chosen channel or group goes into `order` at once, while the budget and the remark
 * stay in fields of their own until `save` merges them. Cancelling closes the page without a
 * result, so the opener keeps its order as it was.
 */
import { getBackorderGroups } from '#/api/backorders/orders';
import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action, Resource, state } from '#/state';
import { Card, ChoiceRow, FieldRow, FormPage, FormRow, Text, toast } from '#/ui';
import { channelName } from './channel_offer';
import type { DraftBackorder } from './params';
import { backorderChannel } from './routes';

export class BatchBackorderEditLogic extends PageLogic<DraftBackorder, DraftBackorder> {
  readonly groups = new Resource({ load: getBackorderGroups });
  @state accessor order = this.args;
  /**
   * A separate field, because `FieldRow` binds to a field of the logic by its name. Until `save`,
   * the budget and remark inside `order` are the old ones.
   */
  @state accessor budget = this.args.budget;
  @state accessor remark = this.args.remark;

  private change(change: Partial<DraftBackorder>): void {
    // Makes a new object: `order` starts as the very object in `args`, which must not change if
    // the user cancels.
    this.order = { ...this.order, ...change };
  }

  @action async chooseChannel(): Promise<void> {
    const chosen = await this.open(backorderChannel, { data: this.order.channelId, isEdit: '1' });
    if (!chosen) return;
    const name = channelName(chosen);
    // `channelId` is what counts afterwards: the batch page looks a channel up by its id if there
    // is one, and a display name such as "3号通道" wouldn't match a `px`.
    this.change({ channel: name, channelName: name, channelId: chosen.id });
  }

  chooseGroup(groupId: string): void {
    // The label is trimmed because the batch page compares trimmed labels to find the group again.
    // An id without a group gives an empty name.
    const group = this.groups.value?.find(({ value }) => value === groupId)?.label.trim() ?? '';
    this.change({ group, groupId });
  }

  save(): void {
    toast(t('保存成功'));
    this.close({ ...this.order, budget: this.budget.trim(), remark: this.remark.trim() });
  }
}

/** Edits one of several orders before they are placed. Returns the edited order. */
export default page(BatchBackorderEditLogic, function BatchBackorderEditPage({ logic }) {
  const { domain, channelName: channel, group, groupId } = logic.order;
  return (
    <FormPage
      title={t('编辑域名')}
      secondary={{ text: t('取消编辑'), onTap: () => logic.close() }}
      submit={{ text: t('保存编辑'), onTap: () => logic.save() }}
    >
      <Card>
        <FormRow label={t('域名')}>
          <Text font="names">{toDisplayDomain(domain)}</Text>
        </FormRow>
      </Card>
      <Card>
        <FormRow label={t('预订通道')} onTap={() => logic.chooseChannel()}>
          {channel || <Text tone="hint">{t('选择预订通道')}</Text>}
        </FormRow>
        <ChoiceRow
          label={t('域名分组')}
          choices={logic.groups}
          value={groupId}
          shown={group || undefined}
          placeholder={t('未设置分组')}
          onChoose={(id) => logic.chooseGroup(id)}
        />
        {user.isAgent && (
          <FieldRow
            of={logic}
            field="budget"
            label={t('离线竞价预算（元）')}
            placeholder={t('请输入预算金额')}
            kind="yuan"
            maxLength={8}
          />
        )}
        <FieldRow of={logic} field="remark" kind="text" label={t('备注')} lines={6} />
      </Card>
    </FormPage>
  );
});
