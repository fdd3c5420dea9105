import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { Collapse, Column, DomainName } from '#/ui';

interface DomainsCollapseProps {
  readonly title: string;
  readonly domains: readonly string[];
}

/** A card with a list of domains. Collapsed, it shows only their number. */
export function DomainsCollapse({ title, domains }: DomainsCollapseProps) {
  const [open, setOpen] = useState(false);
  const named = domains.filter((domain) => domain.trim());
  return (
    <Collapse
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
    </Collapse>
  );
}
