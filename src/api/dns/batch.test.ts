/*
 * Checks how a batch of DNS records becomes lines of text and then requests. The cases vary a
 * shared submission and pass it to `submittedLines`, or to a run whose requests are captured as
 * text. The last test sends the same run twice, because the second sending depends on the answers
 * to the first.
 */
import { expect, test } from 'vitest';
import { captureRequests } from '../../../tests/capture_requests';
import { type DnsSubmission, dnsSubmissionRun, submittedLines } from './batch';

/**
 * Contains fields for every format, so the cases also show that `fs` selects the right ones.
 */
const submission: DnsSubmission = {
  fs: '0',
  domains: ['a.cn', 'b.cn', 'c.cn'],
  zjt: ' www ,, m',
  jllx: 'A',
  xllx: '默认',
  ip: '1.1.1.1',
  njlz: ' 2.2.2.2\n\n3.3.3.3 ',
  analysisLines: ['a.cn|@|TXT|x|默认'],
  templateId: '',
  templateRecordsText: '@|TXT|x|默认',
  groupID: '',
  isClear: true,
  operateType: '1',
  time: '1700',
};

test.each<[DnsSubmission['fs'], object, string]>([
  [
    '0',
    { domains: ['a.cn', 'b.cn'] },
    'a.cn|www|A|1.1.1.1|默认 a.cn|m|A|1.1.1.1|默认 b.cn|www|A|1.1.1.1|默认 b.cn|m|A|1.1.1.1|默认',
  ],
  ['1', {}, 'a.cn b.cn c.cn'],
  ['3', { zjt: 'm' }, 'a.cn|m|A|2.2.2.2|默认 b.cn|m|A|3.3.3.3|默认 c.cn|m|A|2.2.2.2|默认'],
  ['3', { njlz: ' \n ' }, ''],
  ['4', {}, 'a.cn|@|TXT|x|默认'],
])(
  'submittedLines() for DNS records in the format `fs` %s with the fields %j returns "%s"',
  (fs, own, lines) => {
    expect(submittedLines({ ...submission, ...own, fs }).join(' ')).toBe(lines);
  },
);

// The empty `templateId` is omitted, but the empty `groupID` is sent as `fzid=`.
test.each<[DnsSubmission['fs'], string]>([
  ['1', 'ym[0]=a.cn ym[1]=b.cn ym[2]=c.cn'],
  ['4', 'jxjl=@|TXT|x|默认 ym[0]=a.cn|@|TXT|x|默认'],
])(
  'if `fs` (the format of the new DNS records) is %s, the request contains the fields "%s"',
  async (fs, fields) => {
    const run = dnsSubmissionRun({ ...submission, fs });
    expect(await captureRequests(() => run.send())).toBe(
      `user_ym/jiexi_pl qksj=1700 fs1=${fs} qt=1 fs=1 fzid= ${fields}`,
    );
  },
);

test('a submission of more than 50 lines is split into several requests with the same timestamp', async () => {
  const domains = Array.from({ length: 60 }, (_, i) => `${i}.cn`);
  // 60 domains with two hosts give 120 lines. Line breaks in `njlz` would disturb the split into
  // requests below.
  const run = dnsSubmissionRun({ ...submission, domains, zjt: 'www,www', njlz: '' });
  // Each domain has two lines. The server refuses the first 50 lines, which belong to the first 25 domains.
  const answers = domains.flatMap((ym, i) =>
    Array.from({ length: 2 }, () => ({ ym, code: i < 25 ? -1 : 1 })),
  );
  const requests = (await captureRequests(() => run.send(), { ok: answers })).split('\n');
  expect(requests.map((request) => request.match(/ym\[/g)!.length)).toEqual([50, 50, 20]);
  expect(requests[1]).toMatch(/qksj=1700 .* ym\[0\]=25\.cn\|www/);
  expect([run.unfinished.length, run.succeeded.length]).toEqual([50, 70]);

  // Only the 50 refused lines are sent again, one per request. Each request then describes its own
  // record, so `zjt` is "www" instead of "www,www".
  const again = (await captureRequests(() => run.send(), { ok: answers })).split('\n');
  expect([again.length, again.at(-1)]).toEqual([
    50,
    expect.stringMatching(/^user_ym\/jiexi_pl qksj=1700 .* zjt=www .* ym\[0\]=24\.cn\|\S+$/),
  ]);
});
