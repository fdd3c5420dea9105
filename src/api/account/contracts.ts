import { type Infer, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { answerWith, pageOf } from '../replies';

/**
 * The contract with the number `htbh` and the name `htmc`. `yhqyzt` signs it for the user, and `dfqyzt` is the other
 * person or company. The contract was created at `tjsj` and signed at `qysj`. The user reads and signs the contract at
 * the address `htdz`.
 */
export const Contract = record({
  id: text,
  htbh: text,
  htmc: text,
  yhqyzt: text,
  dfqyzt: text,
  /** "0": waits for the user's signature. "1": signed, and can be downloaded. */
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

/** `data` in the reply is the address of the contract's file. */
export const downloadContract = call('user_main/down_hetong', {
  canRetry: true,
  onlyCode1: true,
  loading: '',
  fields: (id: string) => ({ id }),
  reply: answerWith(text).parse,
});
