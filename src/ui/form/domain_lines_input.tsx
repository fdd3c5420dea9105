import type { ComponentChildren } from 'preact';
import { t } from '#/base/texts';
import type { DomainLines } from '#/state/domain_lines';
import { Card } from '../basic/layout';
import { Field } from '../text/field';
import { Text } from '../text/text';
import { FormRow } from './form';

interface DomainLinesInputProps {
  readonly of: DomainLines;
  readonly title?: string;
  readonly hint: string;
  /** So many are in sight. */
  readonly lines?: number;
  /** Lets the user choose a group whose domains replace the text: see `DomainLines.importGroup`. */
  readonly onImport?: () => unknown;
  /** What that is called. */
  readonly importing?: string;
  /** What keeps them from being sent: see `DomainLines.wrong`. */
  readonly wrong?: string;
  /** Stands below the box. */
  readonly children?: ComponentChildren;
}

/** Takes domains, one a line. */
export const DomainLinesInput = ({
  of: domains,
  title = t('域名列表'),
  hint,
  lines = 6,
  onImport,
  importing = t('导入分组域名'),
  wrong,
  children,
}: DomainLinesInputProps) => (
  <Card>
    <FormRow
      name={title}
      onTap={domains.importing ? undefined : onImport}
      wrong={wrong}
      below={
        <Field
          names
          kind="domains"
          value={domains.text}
          onInput={(text) => domains.type(text)}
          hint={hint}
          lines={lines}
        />
      }
    >
      {onImport && (
        <Text tone="link" short>
          {domains.importing ? t('加载中...') : (domains.group?.name ?? importing)}
        </Text>
      )}
    </FormRow>
    {children}
  </Card>
);
