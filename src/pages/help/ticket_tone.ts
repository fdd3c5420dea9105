import { byBrand } from '#/base/settings';
import type { Tone } from '#/ui';

const TONES: Readonly<Record<string, Tone>> = { 0: 'error', 1: 'warning', 2: 'primary', 4: 'success' };

/** By the state of a ticket. */
export const ticketTone = (zt: string): Tone => TONES[zt] ?? 'title';

/** The same in the list, where the colours of the brand would be too many. */
export function listedTicketTone(zt: string): Tone {
  if (zt === '0') return byBrand<Tone>({ korvan: 'error', sorvi: 'warning' });
  return zt === '2' ? 'link' : ticketTone(zt);
}
