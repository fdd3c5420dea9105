/**
 * Whether the seller guarantees the price of a listing. `dx_fs` is "2" for a guarantee, and "3" if the guarantee is
 * renewed automatically.
 */
export const isPriceGuaranteed = ({ dx_fs }: { readonly dx_fs: string }): boolean =>
  dx_fs === '2' || dx_fs === '3';
