import { byBrand } from '#/base/settings';
import type { Tone } from '#/ui';

const TONES: Readonly<Record<string, Tone>> = { 0: 'error', 1: 'warning', 2: 'primary', 4: 'success' };

/** Returns the colour for the state of a ticket. */
export const ticketTone = (zt: string): Tone => TONES[zt] ?? 'title';

/**
 * Returns the colour for the state of a ticket in the list. The list uses the brand's colour less, because it has many
 * rows.
 */
export function listedTicketTone(zt: string): Tone {
  if (zt === '0') return byBrand<Tone>({ korvan: 'error', sorvi: 'warning' });
  return zt === '2' ? 'link' : ticketTone(zt);
}
