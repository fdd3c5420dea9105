import { open } from '#/navigation';
import { domainPrice } from '#/pages/registration/routes';
import { Formatted, FormRow, inTone } from '#/ui';

interface DomainPriceRowProps {
  readonly name: string;
  /** What to know before paying: `Formatted` shows it. */
  readonly note: string;
}

/** Leads from a form to the registrar's prices. */
export const DomainPriceRow = ({ name, note }: DomainPriceRowProps) => (
  <FormRow
    name={name}
    onTap={() => open(domainPrice)}
    below={<Formatted size={12} tone="content" text={inTone('error', '* ') + note} />}
  />
);
