import { t } from '#/base/i18n';
import type { Validator } from '#/state';
import { bindField, Field, FormRow, Row } from '#/ui';

interface Named {
  xing: string;
  ming: string;
  readonly rules: Pick<Validator<string>, 'error'>;
}

/** The fields for the surname and the given name on a document. */
export const HolderNameRow = ({ of: form }: { readonly of: Named }) => (
  <FormRow
    label={t('证件姓名')}
    error={form.rules.error('xing') ?? form.rules.error('ming')}
    below={
      <Row gap={10}>
        <Field {...bindField(form, 'xing')} kind="text" placeholder={t('请输入姓')} />
        <Field {...bindField(form, 'ming')} kind="text" placeholder={t('请输入名')} />
      </Row>
    }
  />
);
