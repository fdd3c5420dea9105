import { ofBrand } from '#/base/settings';
import type { Tone } from '#/ui';

const TONES: Readonly<Record<string, Tone>> = { 1: 'warning', 2: 'link', 4: 'success' };

/** By the state of a ticket; those that nobody has looked at stand out. */
export const ticketTone = (zt: string): Tone =>
  zt === '0' ? ofBrand<Tone>({ koRvan: 'error', soRvi: 'warning' }) : (TONES[zt] ?? 'title');
