import { useState } from 'preact/hooks';
import { Virtualizer } from 'virtua';
import { toCompareKey } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { Column, DialogFrame, Field, RowContainer, SheetRows } from '#/ui';
import { Found } from './found';
import type { FoundName, FoundNames } from './found_names';

/**
 * Returns the names that contain at least one of the search terms in `text`. The terms are separated by commas. Without
 * a term, the result is empty.
 */
export function holding(names: readonly FoundName[], text: string): readonly FoundName[] {
  const parts = text.split(/[,，]/).map(toCompareKey).filter(Boolean);
  return names.filter(({ item }) => parts.some((part) => toCompareKey(item.ym).includes(part)));
}

interface FilterSuffixProps {
  readonly of: FoundNames;
  readonly onClose: () => void;
}

/** Filters the found names. The user can enter suffixes, or any other parts of names. */
export function FilterSuffix({ of: found, onClose }: FilterSuffixProps) {
  const [text, setText] = useState('');
  const names = holding(found.all.rows, text);
  return (
    <DialogFrame title={t('域名筛选')} onClose={onClose}>
      <Column padding={16}>
        <Field
          kind="domain"
          value={text}
          onInput={setText}
          placeholder={t('请输入域名后缀')}
          autoFocus
          clearable
        />
      </Column>
      <SheetRows>
        <Virtualizer as={RowContainer} data={names}>
          {(name) => <Found key={name.id} of={found} name={name} />}
        </Virtualizer>
      </SheetRows>
    </DialogFrame>
  );
}
