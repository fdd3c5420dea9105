import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { domainOverviewLink, domainWhoIsLink } from '#/base/web_links';
import { openWebPage } from '#/navigation';
import { Card, Chip, Chips, Column, DOMAIN_ICONS, DomainName, Icon, Row } from '#/ui';

interface DomainHeaderProps {
  readonly name: string;
  /** The server's names for the icons of the domain. */
  readonly icons: readonly string[];
  readonly capitalL?: boolean;
  /** More chips of the kind `tinted`, after the chips that look up the domain. */
  readonly chips?: ComponentChildren;
  /** The most important facts about the domain. */
  readonly children?: ComponentChildren;
}

/** The first card on the page of a domain from one of the markets. */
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

/** The icons next to a domain, by the server's names for them. Unknown names are ignored. */
export const DomainIcons = ({ of: names }: { readonly of: readonly string[] }) => (
  <>
    {names.map((name) => {
      const icon = DOMAIN_ICONS.get(name);
      return icon && <Icon key={name} of={icon} size={18} />;
    })}
  </>
);
