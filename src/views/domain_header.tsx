import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { domainOverviewLink, domainWhoIsLink } from '#/base/web_links';
import { openWebPage } from '#/navigation';
import { Card, Chip, Chips, Column, DOMAIN_ICONS, DomainName, Icon, Row } from '#/ui';

interface DomainHeaderProps {
  readonly name: string;
  /** The names of the pictures that the server gives it. */
  readonly icons: readonly string[];
  readonly capitalL?: boolean;
  /** Further `tinted` chips, behind those that look the domain up. */
  readonly chips?: ComponentChildren;
  /** What counts most about it. */
  readonly children?: ComponentChildren;
}

/** The first card of a page about one domain of the markets. */
export const DomainHeader = ({ name, icons, capitalL, chips, children }: DomainHeaderProps) => (
  <Card
    title={
      <Row gap={6}>
        <DomainName name={name} size={20} capitalL={capitalL} selectable />
        <DomainIcons of={icons} />
      </Row>
    }
  >
    <Column gap={8}>
      <Chips gap={8}>
        <Chip tinted onTap={() => openWebPage(domainOverviewLink(name))}>
          {t('综合')}
        </Chip>
        <Chip tinted onTap={() => openWebPage(domainWhoIsLink(name))}>
          Whois
        </Chip>
        {chips}
      </Chips>
      {children}
    </Column>
  </Card>
);

/** The pictures beside a domain, by the names that the server gives them; unknown ones are left out. */
export const DomainIcons = ({ of: names }: { readonly of: readonly string[] }) => (
  <>
    {names.map((name) => {
      const icon = DOMAIN_ICONS.get(name);
      return icon && <Icon key={name} of={icon} size={18} />;
    })}
  </>
);
