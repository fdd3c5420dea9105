/*
 * Edits a domain group in a sheet, or creates one. A form object copies the group's values when
 * the sheet opens, and the fields read and write that copy. Submitting validates the copy, saves
 * it and then calls `onSaved`, which closes the sheet with true. The caller's own data isn't
 * changed here, so the caller has to update its list.
 */
import { useContext, useState } from 'preact/hooks';
import { type DomainGroup, saveGroup } from '#/api/portfolio/groups';
import { t } from '#/base/i18n';
import { PageContext, type PageScope, whileOpen } from '#/navigation';
import { action, reloadIfUnknown, state, Validator } from '#/state';
import { Card, Field, FormRow, FormSheet, showSheet, Switch, toast } from '#/ui';

/**
 * Lets the user edit a group, or create one if `group` is undefined. Resolves to true after the group is saved, and to
 * undefined if the user closes the sheet. If the server doesn't reply, the group may have been saved, so `reload` is
 * called.
 */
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

/**
 * Keeps the input apart from `props.group`, so closing the sheet without saving leaves the group
 * as it was.
 */
class GroupForm {
  @state accessor mc: string;
  @state accessor px: string;
  @state accessor bz: string;
  @state accessor isShown: boolean;
  /**
   * A rule gives false if the value is fine, or else the message to show. Spaces alone count as
   * empty, but the values are sent untrimmed: " a " passes and is saved with its spaces.
   */
  readonly rules = new Validator({
    mc: () => !this.mc.trim() && t('请输入分组名称'),
    px: () => !this.px.trim() && t('请输入排序值'),
  });

  constructor(
    readonly page: PageScope,
    private readonly props: GroupFormProps,
  ) {
    // A new group starts with empty texts and isn't shown to buyers' side of the shop setting,
    // because `dp` is undefined. Only the text '1' turns the switch on.
    const { mc = '', px = '', bz = '', dp } = props.group ?? {};
    [this.mc, this.px, this.bz, this.isShown] = [mc, px, bz, dp === '1'];
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { mc, px, bz, isShown, props } = this;
    // For a new group `id` is undefined. The switch is turned back into the texts '1' and '0' that
    // the constructor reads.
    const saving = whileOpen(
      this.page,
      saveGroup,
    )({ id: props.group?.id, mc, bz, dp: isShown ? '1' : '0', px });
    await reloadIfUnknown(saving, props.reload);
    // Reached only if the save didn't throw. After an error the sheet therefore stays open and
    // keeps the input.
    props.onSaved();
  }
}

function GroupFields(props: GroupFormProps) {
  const sheet = useContext(PageContext);
  // The initializer runs only on the first render. A form created on each render would throw away
  // what the user has typed.
  const [form] = useState(() => new GroupForm(sheet, props));
  // Builds the props that the three text fields share and binds them to the form's value of that
  // name. Props written after the spread win, which is how the remark field gets its box and its
  // alignment.
  const field = (name: 'mc' | 'px' | 'bz', placeholder: string) => ({
    variant: 'bare' as const,
    align: 'end' as const,
    placeholder,
    value: form[name],
    onInput: (text: string) => (form[name] = text),
  });
  return (
    <FormSheet submit={{ text: t('提交'), onTap: () => form.submit() }}>
      <Card>
        <FormRow label={t('名称')} error={form.rules.error('mc')}>
          <Field {...field('mc', t('请输入名称'))} kind="text" />
        </FormRow>
        <FormRow label={t('卖家展示')}>
          <Switch checked={form.isShown} onTap={() => (form.isShown = !form.isShown)} label={t('卖家展示')} />
        </FormRow>
        <FormRow label={t('排序')} error={form.rules.error('px')}>
          <Field {...field('px', t('请输入排序值'))} kind="digits" />
        </FormRow>
        <FormRow
          label={t('备注')}
          below={
            <Field {...field('bz', t('请输入备注'))} kind="text" variant="box" align="start" lines={2} />
          }
        />
      </Card>
    </FormSheet>
  );
}
