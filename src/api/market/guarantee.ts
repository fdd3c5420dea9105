/** Whether the seller guarantees the price of a listing: "2", or "3" if the guarantee renews itself. */
export const isPriceGuaranteed = ({ dx_fs }: { readonly dx_fs: string }): boolean =>
  dx_fs === '2' || dx_fs === '3';
