import { useContext, useState } from 'preact/hooks';
import { type DomainGroup, saveGroup } from '#/api/portfolio/groups';
import { t } from '#/base/texts';
import { Here, own, type Place } from '#/navigation';
import { action, orReload, Rules, state } from '#/state';
import { Card, Field, FormRow, FormSheet, showSheet, Switch, toast } from '#/ui';

/** Lets the user change a group, or make a new one; true once the server has it. Without an answer it calls `reload`. */
export const editGroup = (group: DomainGroup | undefined, reload: () => unknown): Promise<true | undefined> =>
  showSheet<true>(
    group ? t('修改分组') : t('添加分组'),
    (close) => <GroupFields group={group} reload={reload} onSaved={() => close(true)} />,
    { height: 'content', ground: true },
  );

interface GroupFormProps {
  readonly group: DomainGroup | undefined;
  readonly reload: () => unknown;
  readonly onSaved: () => void;
}

class GroupForm {
  @state accessor mc: string;
  @state accessor px: string;
  @state accessor bz: string;
  @state accessor isShown: boolean;
  readonly rules = new Rules({
    mc: () => !this.mc.trim() && t('请输入分组名称'),
    px: () => !this.px.trim() && t('请输入排序值'),
  });

  constructor(
    private readonly sheet: Place,
    private readonly props: GroupFormProps,
  ) {
    const { mc = '', px = '', bz = '', dp } = props.group ?? {};
    [this.mc, this.px, this.bz, this.isShown] = [mc, px, bz, dp === '1'];
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    const { mc, px, bz, isShown, props } = this;
    const saving = own(this.sheet, saveGroup)({ id: props.group?.id, mc, bz, dp: isShown ? '1' : '0', px });
    await orReload(saving, props.reload);
    props.onSaved();
  }
}

function GroupFields(props: GroupFormProps) {
  const sheet = useContext(Here);
  const [form] = useState(() => new GroupForm(sheet, props));
  const field = (name: 'mc' | 'px' | 'bz', hint: string) => ({
    look: 'bare' as const,
    align: 'end' as const,
    hint,
    value: form[name],
    onInput: (text: string) => (form[name] = text),
  });
  return (
    <FormSheet submit={{ text: t('提交'), onTap: () => form.submit() }}>
      <Card>
        <FormRow name={t('名称')} wrong={form.rules.wrong('mc')}>
          <Field {...field('mc', t('请输入名称'))} />
        </FormRow>
        <FormRow name={t('卖家展示')}>
          <Switch on={form.isShown} onTap={() => (form.isShown = !form.isShown)} label={t('卖家展示')} />
        </FormRow>
        <FormRow name={t('排序')} wrong={form.rules.wrong('px')}>
          <Field {...field('px', t('请输入排序值'))} kind="digits" />
        </FormRow>
        <FormRow
          name={t('备注')}
          below={<Field {...field('bz', t('请输入备注'))} look="box" align="start" lines={2} />}
        />
      </Card>
    </FormSheet>
  );
}
