// What a row of the markets says of its domain.

interface Introduced {
  readonly jj: string;
}

export const jjText = ({ jj }: Introduced): string => jj.trim() || '--';
export const isEmptyJJ = (row: Introduced): boolean => jjText(row) === '--';
