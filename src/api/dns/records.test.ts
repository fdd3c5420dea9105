/*
 * Checks both directions of the DNS data: how answers of the server are read, and which request
 * each call sends. The reading tests pass plain objects to the parsers, without a request. The
 * last table runs its calls under `captureRequests` and compares the whole text, so the order of
 * the fields and omitted fields matter too.
 */
import { expect, test } from 'vitest';
import { captureRequests } from '../../../tests/capture_requests';
import { protectDomains } from '../domain/settings';
import {
  addDnsRecord,
  DnsRecord,
  DnsRecordChange,
  editDnsRecord,
  getDnsRecordInfo,
  pauseDnsRecords,
} from './records';
import { saveNameServerSet, setNameServersOfMany } from './servers';
import {
  addDnsTemplate,
  DnsTemplate,
  DnsTemplateDetail,
  DnsTemplateRecord,
  linesForDomains,
  saveDnsTemplateRecords,
  toTemplateLine,
} from './templates';

// Entities are decoded only once, so "&amp;lt;" becomes "&lt;". Text such as "&region", without a
// semicolon, stays as it is, and so does a number beyond the Unicode range.
test.each([
  ['v=spf1 &quot;a&quot; &amp;lt; &#39;b&#x27;', `v=spf1 "a" &lt; 'b'`],
  ['https://a.cn/?x=1&region=cn&amp;lt=2', 'https://a.cn/?x=1&region=cn&lt=2'],
  ['a <b@c.cn> ＼; &#99999999;', 'a <b@c.cn> \\; &#99999999;'],
])('the record value %s is read as %s', (jxz, value) => {
  expect(DnsRecord.parse({ jxz }).jxz).toBe(value);
});

test('the description of a record change is read without HTML tags', () => {
  // Tags are removed before entities are decoded. In the other order, an escaped tag in a record
  // value would be lost.
  expect(DnsRecordChange.parse({ czsm: '改为 <b>&quot;x&quot;</b>' }).czsm).toBe('改为 "x"');
});

test('a DNS template is read correctly with any of the field names that the server uses', () => {
  // `sl` wins over `recordCount` even if it is empty, which gives 0. `DnsTemplate` prefers `mb_mc`
  // as the name, but `DnsTemplateDetail` prefers `name`.
  const old = { sl: '', recordCount: 3, mb_mc: 'A', name: 'B', createdAt: '2024' };
  expect(DnsTemplate.parse(old)).toMatchObject({
    recordCount: 0,
    name: 'A',
    createdAt: '2024',
  });
  expect(DnsTemplateDetail.parse({ ...old, data: [{ type: 'A', host: '@' }] })).toMatchObject({
    name: 'B',
    jl: [{ lx: 'A', zjt: '@', xl: '默认', mx: 5 }],
  });
  // The default priority 5 applies only if `mx` is absent: an empty one is read as 0.
  expect(DnsTemplateDetail.parse({ jl: [{ mx: '' }], data: [] }).jl).toMatchObject([{ mx: 0 }]);
});

test('toTemplateLine() and linesForDomains() write DNS records as lines of text', () => {
  const line = (row: object) => toTemplateLine(DnsTemplateRecord.parse({ ...row }));
  expect(line({ zjt: 'www', lx: 'A', jlz: '1.2.3.4' })).toBe('www|A|1.2.3.4|默认');
  expect(line({ zjt: '@', lx: 'mx', jlz: 'm.cn', mx: 10 })).toBe('@|mx|m.cn|默认|10');
  // The last "x" is dropped as a repetition, but " x" stays, because lines are compared with their
  // leading space.
  expect(linesForDomains(['a.cn', 'b.cn'], 'x\r\n\n x\n \nx')).toEqual([
    'a.cn|x',
    'a.cn| x',
    'b.cn|x',
    'b.cn| x',
  ]);
});

const records = [
  DnsTemplateRecord.parse({ id: 4, zjt: '@', lx: 'MX', jlz: 'm.cn' }),
  DnsTemplateRecord.parse({ lx: 'A', mx: 0 }),
];
const wanted = { zjt: '@', lx: 'A', ip: '2.2.2.2', xl: '默认' };
const old = { id: '7', zjt: 'www', lx: 'A', jxz: '1.1.1.1', xl: '电信' };
/**
 * Both template calls send the same fields for the second record, because its empty `id` is
 * omitted.
 */
const SECOND = 'jl[1][zjt]= jl[1][lx]=A jl[1][jlz]= jl[1][xl]=默认 jl[1][mx]=0';

// Undefined fields are omitted, but empty ones are sent: `mx=` appears only where the caller
// passes an empty `mx`.
test.each([
  [() => getDnsRecordInfo(''), 'user_ym/dns_info ym='],
  [() => getDnsRecordInfo('', { jxhao: '7' }), 'user_ym/dns_info ym= jxhao=7'],
  [() => addDnsRecord('a.cn', wanted), 'user_ym/jiexi_add ym=a.cn zjt=@ lx=A ip=2.2.2.2 xl=默认'],
  [
    () => editDnsRecord('a.cn', old, { ...wanted, mx: '' }),
    'user_ym/jiexi_edit ym=a.cn jxid=7 zjt=@ lx=A ip=2.2.2.2 xl=默认 old=www|A|1.1.1.1|电信 mx=',
  ],
  [() => pauseDnsRecords('a.cn', ['7', '8'], 0), 'user_ym/jiexi_stop ym=a.cn jxid=7,8 zt=0'],
  [() => saveNameServerSet(['ns1.cn', 'ns2.cn'], 's'), 'user_ym/dns_add sm=s dns[0]=ns1.cn dns[1]=ns2.cn'],
  [
    () => setNameServersOfMany(['a.cn'], '', 'ns1.cn,ns2.cn'),
    'user_ym/dns_gai fzid= dns=ns1.cn,ns2.cn ym[0]=a.cn',
  ],
  [() => protectDomains([], true), 'user_ym/ymbaohu fs=1'],
  [
    () => addDnsTemplate('T', records),
    `user_ym/jxmb_save mc=T jl[0][zjt]=@ jl[0][lx]=MX jl[0][jlz]=m.cn jl[0][xl]=默认 jl[0][mx]=5 ${SECOND}`,
  ],
  [
    () => saveDnsTemplateRecords('1', 'T', records),
    `user_ym/jxmb_save id=1 name=T jl[0][id]=4 jl[0][zjt]=@ jl[0][lx]=MX jl[0][jlz]=m.cn jl[0][xl]=默认 jl[0][mx]=5 ${SECOND}`,
  ],
])('the call %s sends the request %s', async (run, sent) => {
  expect(await captureRequests(run)).toBe(sent);
});
