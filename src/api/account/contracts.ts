import { type Infer, record, text } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { answerWith, pageOf } from '../replies';

/** The contract `htmc` between the user's side `yhqyzt` and the other `dfqyzt`, to be read and signed at `htdz`. */
export const Contract = record({
  id: text,
  htbh: text,
  htmc: text,
  yhqyzt: text,
  dfqyzt: text,
  /** "0" waits for the user, "1" is there to be kept. */
  zt: text,
  zttxt: text,
  qysj: text,
  tjsj: text,
  htdz: text,
});
export type Contract = Infer<typeof Contract>;
type Standing = Pick<Contract, 'id' | 'zt' | 'htdz'>;

const canSign = ({ zt, htdz }: Standing): boolean => zt === '0' && htdz !== '';
const canDownload = ({ zt, id }: Standing): boolean => zt === '1' && id !== '';

export type ContractAction = 'sign' | 'download' | 'none';

export const contractAction = (contract: Standing): ContractAction =>
  canSign(contract) ? 'sign' : canDownload(contract) ? 'download' : 'none';

export const getContracts = call('user_main/get_htgllb', {
  fields: (paging: Pagination) => ({ ...paging }),
  reply: pageOf(Contract),
});

/** Answers with the address of the file as "data". */
export const downloadContract = call('user_main/down_hetong', {
  onlyCode1: true,
  loading: '',
  fields: (id: string) => ({ id }),
  reply: answerWith(text).parse,
});
