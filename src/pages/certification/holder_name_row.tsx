import { t } from '#/base/texts';
import type { Rules } from '#/state';
import { bound, Field, FormRow, Row } from '#/ui';

interface Named {
  xing: string;
  ming: string;
  readonly rules: Pick<Rules<string>, 'wrong'>;
}

/** The name on a document: surname and given name. */
export const HolderNameRow = ({ of: form }: { readonly of: Named }) => (
  <FormRow
    name={t('证件姓名')}
    wrong={form.rules.wrong('xing') ?? form.rules.wrong('ming')}
    below={
      <Row gap={10}>
        <Field {...bound(form, 'xing')} hint={t('请输入姓')} />
        <Field {...bound(form, 'ming')} hint={t('请输入名')} />
      </Row>
    }
  />
);
