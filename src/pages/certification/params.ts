/** A certification whose document is to be renewed: a person's, or a company's. */
export interface CertificationUpdate {
  readonly recordId: string;
  readonly updateType: string;
  /** The kind of the document. */
  readonly zjlx: string;
  readonly currentName: string;
  readonly currentCompanyName: string;
  readonly currentCompanyCode: string;
  readonly currentCertNo: string;
}
