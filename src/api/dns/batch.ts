import { nonBlankLines } from '#/base/plain_text';
import { record, text } from '#/base/record';
import { BatchRun } from '#/state/batch_run';
import { call, indexedFields } from '../call';
import { optionsOf } from '../options';
import { dataOrEmpty, matchAnswers, parseBatchAnswer, type ServerAnswer } from '../replies';

/**
 * Returns the options for a batch change: it can affect all given domains, or only those with the registrar's name
 * servers.
 */
export const getClearingWays = optionsOf('dns', { dns: '2' });

/** Returns the server's time, which is needed for `DnsSubmission.time`. */
export const getSubmissionTime = call('user_ym/v_data', {
  canRetry: true,
  loading: '',
  fields: () => ({ time: '1' }),
  reply: (json) => dataOrEmpty(record({ time: text }))(json).time,
});

/** New DNS records for many domains. `fs` says which fields contain the records. */
export interface DnsSubmission {
  /**
   * Which records the request adds:
   *
   * - "0": each host of each domain gets the value `ip`.
   * - "1": `domains` contains complete records, such as "a.cn|www|A|1.2.3.4|默认".
   * - "3": each domain gets the next value in `njlz`. After the last value, the first value is used again.
   * - "4": `analysisLines` contains the records of a template, with a line for each record and domain.
   */
  readonly fs: '0' | '1' | '3' | '4';
  readonly domains: readonly string[];
  /** The hosts as the user has typed them: see `hostsIn`. */
  readonly zjt?: string;
  /** The type of the records. `xllx` is the network of the visitors, like `xl` in `DnsRecord`. */
  readonly jllx?: string;
  readonly xllx?: string;
  readonly ip?: string;
  /** Only for `fs` "3": the values of the records, one per line. */
  readonly njlz?: string;
  readonly analysisLines?: readonly string[];
  readonly templateId?: string;
  readonly templateRecordsText?: string;
  readonly groupID: string;
  /** Whether to delete the existing records of the domains first. */
  readonly isClear: boolean;
  readonly operateType: string;
  /** The result of `getSubmissionTime`. */
  readonly time: string;
}

/**
 * Returns the host names that the user has typed, separated by commas. The comma can be a Chinese one. Spaces are
 * removed, because the server would take them as part of a name.
 */
export const hostsIn = (typed: string): readonly string[] =>
  typed.replace(/\s/g, '').split(/[,，]/).filter(Boolean);

/** Returns each record as a line of text: "domain|host|type|value|network", such as "a.cn|www|A|1.2.3.4|默认". */
export function submittedLines(submission: DnsSubmission): readonly string[] {
  const { fs, domains, zjt = '', jllx = '', xllx = '', ip = '', njlz = '', analysisLines = [] } = submission;
  if (fs === '1') return domains;
  if (fs === '4') return analysisLines;
  const hosts = hostsIn(zjt);
  const values = fs === '0' ? [ip] : nonBlankLines(njlz);
  if (values.length === 0) return [];
  return domains.flatMap((domain, i) =>
    hosts.map((host) => [domain, host, jllx, values[i % values.length], xllx].join('|')),
  );
}

const submitDnsRecords = call('user_ym/jiexi_pl', {
  idempotencyKey: 'repeatable',
  fields: (lines: readonly string[], submission: DnsSubmission) => ({
    qksj: submission.time,
    fs1: submission.fs,
    qt: submission.isClear ? '1' : '0',
    fs: submission.operateType,
    fzid: submission.groupID,
    ...described(lines.length === 1 ? ownOf(lines[0]!, submission) : submission),
    ...indexedFields('ym', lines),
  }),
  reply: parseBatchAnswer,
});

function described({ fs, ip, zjt, jllx, njlz, xllx, templateId, templateRecordsText }: DnsSubmission) {
  if (fs === '1') return {};
  if (fs === '4') return { id: templateId || undefined, jxjl: templateRecordsText || undefined };
  return { ip, zjt, lx: jllx, njlz, xl: xllx };
}

/**
 * Returns a submission that describes only the record `line`. If a request contains a single record, the server expects
 * that the other fields describe this record, not the whole batch.
 */
function ownOf(line: string, submission: DnsSubmission): DnsSubmission {
  const [, zjt, jllx, value, xllx] = line.split('|');
  return { ...submission, zjt, jllx, xllx, [submission.fs === '3' ? 'njlz' : 'ip']: value };
}

/**
 * Creates a `BatchRun` that sends 50 lines per request. It stops if the server refuses a whole request.
 *
 * All requests have the same `time`, even if lines are sent again. With a later time, the server would delete the
 * records that the first requests have added.
 */
export const dnsSubmissionRun = (
  submission: DnsSubmission,
  signal?: AbortSignal,
): BatchRun<string, ServerAnswer> =>
  new BatchRun({
    items: submittedLines(submission),
    batchSize: 50,
    retriesIndividually: true,
    stopAtFailure: 'request',
    signal,
    send: async (lines, options) =>
      matchAnswers(lines, await submitDnsRecords.with(options)(lines, submission), { ofDomains: true }),
  });

/** Deletes all DNS records of these domains. `fs` is a value from `getClearingWays`. */
export const deleteAllDnsRecords = call('user_ym/jiexi_kong', {
  idempotencyKey: 'repeatable',
  loading: '',
  fields: (domains: readonly string[], fzid: string, fs: string) => ({
    fs,
    fzid,
    ...indexedFields('ym', domains),
  }),
  reply: parseBatchAnswer,
});
