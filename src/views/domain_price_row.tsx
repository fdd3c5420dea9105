import { open } from '#/navigation';
import { domainPrice } from '#/pages/registration/routes';
import { FormRow, inTone, SafeHtml } from '#/ui';

interface DomainPriceRowProps {
  readonly name: string;
  /** What to know before paying: `SafeHtml` shows it. */
  readonly note: string;
}

/** Leads from a form to the registrar's prices. */
export const DomainPriceRow = ({ name, note }: DomainPriceRowProps) => (
  <FormRow
    label={name}
    onTap={() => open(domainPrice)}
    below={<SafeHtml size={12} tone="content" text={inTone('error', '* ') + note} />}
  />
);
