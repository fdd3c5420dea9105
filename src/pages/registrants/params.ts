/** The domains that get the registrant template `mbid`. */
export interface RegistrantChangeParams {
  readonly domains: readonly string[];
  readonly mbid: string;
  readonly fzid: string;
}
