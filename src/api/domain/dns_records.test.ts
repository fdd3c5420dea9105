/*
 * Checks how replies with DNS records, their log and analysis templates are read, and which fields
 * go out when a template is saved. The reading tests pass raw objects straight to the `of`
 * readers, while the saving test compares the whole request as one line of text.
 */
import { expect, test } from 'vitest';
import { sentBy } from '../../../tests/sent';
import {
  analysisTemplateSaveNew,
  analysisTemplateSaveRecords,
  RespAnalysisTemplateInfoData,
  RespAnalysisTemplateListData,
  RespAnalysisTemplateRecord,
} from './analysis_templates';
import { LogAnalysisData, RespDetailParseListData } from './dns_records';

// Entities are decoded only once, so `&amp;lt;` ends as `&lt;` and not as `<`. In the address,
// `&region` and `&lt` have no semicolon and must survive as parameters.
test.each([
  ['v=spf1 &quot;a&quot; &amp;lt; &#39;b&#x27;', `v=spf1 "a" &lt; 'b'`],
  ['https://a.cn/?x=1&region=cn&amp;lt=2', 'https://a.cn/?x=1&region=cn&lt=2'],
  ['a <b@c.cn> ＼; &#99999999;', 'a <b@c.cn> \\; &#99999999;'],
])('the value of a record that comes as %s', (jxz, value) => {
  expect(RespDetailParseListData.of({ jxz }).jxz).toBe(value);
});

test('what was done to a record is told without tags', () => {
  expect(LogAnalysisData.of({ czsm: '改为 <b>&quot;x&quot;</b>' }).czsm).toBe('改为 "x"');
});

test('templates read whatever their keys are called', () => {
  // `sl` is present but empty, so it wins over `recordCount` and the count is 0, not 3.
  const old = { sl: '', recordCount: 3, mb_mc: 'A', name: 'B', createdAt: '2024' };
  expect(RespAnalysisTemplateListData.of(old)).toMatchObject({
    recordCount: 0,
    name: 'A',
    createdAt: '2024',
  });
  expect(RespAnalysisTemplateInfoData.of({ ...old, data: [{ type: 'A', host: '@' }] })).toMatchObject({
    name: 'B',
    jl: [{ lx: 'A', zjt: '@', xl: '默认', mx: 5 }],
  });
  // An empty `mx` reads as 0, whereas the missing one above becomes 5.
  expect(RespAnalysisTemplateInfoData.of({ jl: [{ mx: '' }], data: [] }).jl).toMatchObject([{ mx: 0 }]);
});

const records = [
  RespAnalysisTemplateRecord.of({ id: 4, zjt: '@', lx: 'MX', jlz: 'm.cn' }),
  RespAnalysisTemplateRecord.of({ lx: 'A', mx: 0 }),
];
const SECOND = 'jl[1][zjt]= jl[1][lx]=A jl[1][jlz]= jl[1][xl]=默认 jl[1][mx]=0';

test.each([
  [
    () => analysisTemplateSaveNew('T', records),
    `user_ym/jxmb_save mc=T jl[0][zjt]=@ jl[0][lx]=MX jl[0][jlz]=m.cn jl[0][xl]=默认 jl[0][mx]=5 ${SECOND}`,
  ],
  [
    () => analysisTemplateSaveRecords('1', 'T', records),
    `user_ym/jxmb_save id=1 name=T jl[0][id]=4 jl[0][zjt]=@ jl[0][lx]=MX jl[0][jlz]=m.cn jl[0][xl]=默认 jl[0][mx]=5 ${SECOND}`,
  ],
])('%s', async (run, sent) => {
  expect(await sentBy(run)).toBe(sent);
});
