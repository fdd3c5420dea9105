/** Domains that are to get the template `mbid`. */
export interface RegistrantChangeParams {
  readonly domains: readonly string[];
  readonly mbid: string;
  readonly fzid: string;
}
