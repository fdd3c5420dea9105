/** The certification that is updated. It belongs to a person or to a company. */
export interface CertificationUpdate {
  readonly recordId: string;
  readonly updateType: string;
  /** The kind of document, as a code of the server. */
  readonly zjlx: string;
  readonly currentName: string;
  readonly currentCompanyName: string;
  readonly currentCompanyCode: string;
  readonly currentCertNo: string;
}
