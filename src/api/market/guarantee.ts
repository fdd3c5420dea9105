/**
 * Whether the price of a listing is guaranteed: the seller can't change it until a certain date. `dx_fs` is "2" for a
 * guarantee, and "3" for a guarantee that is renewed automatically.
 */
export const isPriceGuaranteed = ({ dx_fs }: { readonly dx_fs: string }): boolean =>
  dx_fs === '2' || dx_fs === '3';
