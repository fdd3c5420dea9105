import { useState } from 'preact/hooks';
import type { ReleaseDraft } from '#/api/auction_releases/releases';
import { getReleaseDays } from '#/base/day_choices';
import { toDisplayDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { isPriceKnown } from '#/base/money';
import type { Choice } from '#/base/record';
import { state } from '#/state';
import {
  Card,
  Field,
  FieldRow,
  FormRow,
  FormSheet,
  SafeHtml,
  showPicker,
  showSheet,
  Text,
  toast,
} from '#/ui';

/** The fields that the user has filled in. Fields that are left out don't change the release. */
export type ReleaseEdit = Partial<Pick<ReleaseDraft, 'qian' | 'cbqian' | 'scsj' | 'sfsjd'>>;

interface Question {
  /** The release to edit. Undefined if the user edits several at once. */
  readonly row?: ReleaseDraft;
  /** The times at which an auction can end. */
  readonly times: readonly Choice[];
  /**
   * Called when the user wants to fill in earlier reserve prices or costs, which the server has stored. The form stays
   * open. If undefined, the form has no link for this.
   */
  readonly onImport?: (field: 'qian' | 'cbqian') => unknown;
}

/** Opens a form for one release or for several. Returns undefined if the user closes it. */
export const askReleaseEdit = (question: Question): Promise<ReleaseEdit | undefined> =>
  showSheet<ReleaseEdit>(
    question.row ? toDisplayDomain(question.row.ym) : t('批量修改'),
    (close) => <ReleaseFields {...question} close={close} />,
    { height: 'content', ground: true },
  );

class ReleaseForm {
  @state accessor qian: string;
  @state accessor cbqian: string;
  @state accessor scsj: string;
  @state accessor sfsjd: string;

  constructor({ qian = '', cbqian = '', scsj = '', sfsjd = '' }: ReleaseEdit = {}) {
    [this.qian, this.cbqian, this.scsj, this.sfsjd] = [qian, cbqian, scsj, sfsjd];
  }

  get edit(): ReleaseEdit {
    const { qian, cbqian, scsj, sfsjd } = this;
    return Object.fromEntries(Object.entries({ qian, cbqian, scsj, sfsjd }).filter(([, value]) => value));
  }
}

interface FieldsProps extends Question {
  readonly close: (edit: ReleaseEdit) => void;
}

function ReleaseFields({ row, times, onImport, close }: FieldsProps) {
  const [form] = useState(() => new ReleaseForm(row));
  const time = times.find(({ value }) => value === form.sfsjd);
  const chooseDay = async () => {
    const title = t('请选择释放日期');
    form.scsj = (await showPicker(getReleaseDays(), { title, chosen: form.scsj })) ?? form.scsj;
  };
  const chooseTime = async () => {
    const text = ({ label }: Choice) => tServer(label);
    const chosen = await showPicker(times, { title: t('请选择结拍时间'), chosen: time, text });
    if (chosen) form.sfsjd = chosen.value;
  };
  const importLink = (field: 'qian' | 'cbqian', text: string) =>
    onImport && <SafeHtml text={text} size={12} tone="content" onLink={() => onImport(field)} />;
  const hint = (text: string) => <Text tone="hint">{text}</Text>;
  return (
    <FormSheet submit={{ text: t('确认'), onTap: () => close(form.edit) }}>
      <Card>
        <FieldRow of={form} field="qian" label={t('保留价')} kind="amount" maxLength={8} after={t('元')} />
        {importLink('qian', t('点击<a href="oneKeyImport">一键导入</a>您之前在一口价设置的出售价格'))}
      </Card>
      <Card>
        <FormRow label={t('释放日期')} onTap={chooseDay}>
          {form.scsj || hint(t('请选择释放日期'))}
        </FormRow>
        <FormRow label={t('结拍时间')} onTap={chooseTime}>
          {time ? tServer(time.label) : hint(t('请选择结拍时间'))}
        </FormRow>
      </Card>
      <Card>
        <FieldRow
          of={form}
          field="cbqian"
          label={t('成本价格')}
          kind="amount"
          maxLength={10}
          after={t('元')}
        />
        {importLink(
          'cbqian',
          t(
            '点击<a href="oneKeyImport">一键导入</a>，系统会尝试用您的域名的成本（如得标价）帮您补填您还未填写的成本。',
          ),
        )}
      </Card>
    </FormSheet>
  );
}

/** Asks for a new reserve price. `price` is the current reserve price. It is undefined for several releases. */
export const askReservePrice = (price?: string): Promise<string | undefined> =>
  showSheet<string>(
    price === undefined ? t('批量修改保留价格') : t('修改保留价格'),
    (close) => <ReservePriceField price={price} close={close} />,
    { height: 'content', ground: true },
  );

interface ReservePriceProps {
  readonly price: string | undefined;
  readonly close: (price: string) => void;
}

function ReservePriceField({ price = '', close }: ReservePriceProps) {
  const [value, setValue] = useState(price);
  const save = () => (isPriceKnown(value) ? close(value) : toast(t('请输入保留价')));
  return (
    <FormSheet submit={{ text: t('保存'), onTap: save }}>
      <Card>
        <Field
          kind="amount"
          value={value}
          onInput={setValue}
          placeholder={t('请输入保留价')}
          after={t('元')}
          onEnter={save}
          autoFocus
        />
      </Card>
    </FormSheet>
  );
}
