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
  /** The height of the field, in lines of text. */
  readonly lines?: number;
  /** Lets the user choose a group of domains, which replaces the text: see `DomainLines.importGroup`. */
  readonly onImport?: () => unknown;
  /** The text of the link that calls `onImport`. There is a default. */
  readonly importText?: string;
  /** The error message if the domains can't be sent: see `DomainLines.validate`. */
  readonly error?: string;
  /** Content below the field. */
  readonly children?: ComponentChildren;
}

/** A field for a list of domains, one per line. */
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
      tapLabel={importText}
      error={error}
      below={
        <Field
          monospace
          kind="domains"
          value={domains.text}
          onInput={(text) => (domains.text = text)}
          lineLimit={domains.max}
          wrongLine={error && error === domains.wrongLine?.error ? domains.wrongLine : undefined}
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
