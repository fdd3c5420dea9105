import { open } from '#/navigation';
import { domainPrice } from '#/pages/registration/routes';
import { FormRow, inTone, SafeHtml } from '#/ui';

interface DomainPriceRowProps {
  readonly name: string;
  /** A hint that the user should read before paying, as plain text or HTML. */
  readonly note: string;
}

/** A row of a form that opens the registrar's price list. */
export const DomainPriceRow = ({ name, note }: DomainPriceRowProps) => (
  <FormRow
    label={name}
    onTap={() => open(domainPrice)}
    below={<SafeHtml size={12} tone="content" text={inTone('error', '* ') + note} />}
  />
);
