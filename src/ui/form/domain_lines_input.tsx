import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import type { DomainLines } from '#/state/domain_lines';
import { Card } from '../basic/layout';
import { Field } from '../text/field';
import { Text } from '../text/text';
import { FormRow } from './form';

interface DomainLinesInputProps {
  readonly of: DomainLines;
  readonly title?: string;
  readonly placeholder: string;
  /** So many are in sight. */
  readonly lines?: number;
  /** Lets the user choose a group whose domains replace the text: see `DomainLines.importGroup`. */
  readonly onImport?: () => unknown;
  /** What that is called. */
  readonly importText?: string;
  /** What keeps them from being sent: see `DomainLines.validate`. */
  readonly error?: string;
  /** Stands below the box. */
  readonly children?: ComponentChildren;
}

/** Takes domains, one a line. */
export const DomainLinesInput = ({
  of: domains,
  title = t('域名列表'),
  placeholder,
  lines = 6,
  onImport,
  importText = t('导入分组域名'),
  error,
  children,
}: DomainLinesInputProps) => (
  <Card>
    <FormRow
      label={title}
      onTap={domains.isImporting ? undefined : onImport}
      error={error}
      below={
        <Field
          monospace
          kind="domains"
          value={domains.text}
          onInput={(text) => domains.setText(text)}
          placeholder={placeholder}
          lines={lines}
        />
      }
    >
      {onImport && (
        <Text tone="link" ellipsis>
          {domains.isImporting ? t('加载中...') : (domains.group?.name ?? importText)}
        </Text>
      )}
    </FormRow>
    {children}
  </Card>
);
