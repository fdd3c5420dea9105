/** An account of the authenticator. */
export interface ServiceCode {
  readonly id: number;
  readonly name: string;
  readonly secret: string;
}
