import { record, text } from '#/base/record';
import { BatchRun } from '#/state/batch_run';
import { call, indexedFields } from '../call';
import { optionsOf } from '../options';
import { dataOf, matchAnswers, parseBatchAnswer, type ServerAnswer } from '../replies';

/** What can be done to the records of many domains. */
export const getClearingWays = optionsOf('dns', { dns: '2' });

/** The server's time, which a submission begins with. */
export const getSubmissionTime = call('user_ym/v_data', {
  fields: () => ({ time: '1' }),
  reply: (json) => dataOf(record({ time: text }))(json).time,
});

/** Records for many domains, described in one of four ways. */
export interface DnsSubmission {
  /**
   * "0": each host of each domain gets the value `ip`. "1": `domains` are whole lines. "3": the domains take turns with the
   * values `njlz`. "4": `analysisLines` come from a template.
   */
  readonly fs: '0' | '1' | '3' | '4';
  readonly domains: readonly string[];
  /** Hosts, with "," between them. */
  readonly zjt?: string;
  /** The type of the records, and their line. */
  readonly jllx?: string;
  readonly xllx?: string;
  readonly ip?: string;
  /** A value in each line. */
  readonly njlz?: string;
  readonly analysisLines?: readonly string[];
  readonly templateId?: string;
  readonly templateRecordsText?: string;
  readonly groupID: string;
  /** The domains' older records go. */
  readonly isClear: boolean;
  readonly operateType: string;
  /** From `getSubmissionTime`. */
  readonly time: string;
}

/** A line for each record: domain, host, type, value and line, with "|" between them. */
export function submittedLines(submission: DnsSubmission): readonly string[] {
  const { fs, domains, zjt = '', jllx = '', xllx = '', ip = '', njlz = '', analysisLines = [] } = submission;
  if (fs === '1') return domains;
  if (fs === '4') return analysisLines;
  const hosts = zjt.replace(/\s/g, '').split(',').filter(Boolean);
  const values =
    fs === '0'
      ? [ip]
      : njlz
          .split('\n')
          .map((value) => value.trim())
          .filter(Boolean);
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

/** One record alone is described by its own line, whatever else the submission is about. */
function ownOf(line: string, submission: DnsSubmission): DnsSubmission {
  const [, zjt, jllx, value, xllx] = line.split('|');
  return { ...submission, zjt, jllx, xllx, [submission.fs === '3' ? 'njlz' : 'ip']: value };
}

/**
 * The submission as a run over its lines, fifty a request; what a request refuses as a whole ends it. All have its `time`,
 * also those that are sent again: with a later one the server would clear what the first have written.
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
    send: async (lines) =>
      matchAnswers(lines, await submitDnsRecords(lines, submission), { ofDomains: true }),
  });

/** Removes all records of these domains; `fs` is one of `getClearingWays`. */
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
