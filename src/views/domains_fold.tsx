import { useState } from 'preact/hooks';
import { t } from '#/base/texts';
import { Column, DomainName, Fold } from '#/ui';

interface DomainsFoldProps {
  readonly title: string;
  readonly domains: readonly string[];
}

/** Many domains, folded away behind their number. */
export function DomainsFold({ title, domains }: DomainsFoldProps) {
  const [open, setOpen] = useState(false);
  const named = domains.filter((domain) => domain.trim());
  return (
    <Fold
      title={t('{title}({count}个)', { title, count: domains.length })}
      hint={open ? t('点击收起') : t('点击查看')}
      open={open}
      onToggle={setOpen}
    >
      <Column gap={4}>
        {named.map((domain, at) => (
          <DomainName key={at} name={domain} size={14} selectable />
        ))}
      </Column>
    </Fold>
  );
}
