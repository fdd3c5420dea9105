import { list, type Reader, record, text } from '#/base/record';

/** A country `c`, a province or a city by its name `v`, and what lies in it; `p` is the country's telephone code. */
export interface CountryAreaModel {
  readonly p: string;
  readonly c: string;
  readonly s: readonly CountryAreaModel[];
  readonly v: string;
  readonly n: string;
}
export const CountryAreaModel: Reader<CountryAreaModel> = record<CountryAreaModel>({
  p: text,
  c: text,
  s: (value) => list(CountryAreaModel)(value),
  v: text,
  n: text,
});
