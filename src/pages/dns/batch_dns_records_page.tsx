import { t, tLines } from '#/base/i18n';
import { open, page } from '#/navigation';
import {
  Card,
  ChoiceResourceRow,
  Column,
  copyToClipboard,
  Field,
  FieldRow,
  FormPage,
  FormRow,
  Icon,
  inTone,
  Link,
  Row,
  Switch,
  TabBar,
  Text,
} from '#/ui';
import { iconQuestion } from '#/ui/pictures';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { showNotes } from '#/views/notes';
import { BatchDnsRecordsLogic, WAY_CODES, WAYS } from './batch_dns_records_logic';
import { LineRow, TypeRow } from './record_form';
import { valueKind } from './record_types';
import { clearDnsRecords } from './routes';

export default page(BatchDnsRecordsLogic, function BatchDnsRecordsPage({ logic }) {
  const { way } = logic;
  const isFirst = way === '0';
  return (
    <FormPage
      title={t('批量解析域名')}
      action={{ text: t('清空解析'), onTap: () => open(clearDnsRecords, []) }}
      secondary={isFirst ? { text: t('批量解析格式生成'), onTap: () => logic.showLines() } : undefined}
      submit={{ text: t('提交'), onTap: () => logic.submit() }}
    >
      <TabBar
        titles={WAY_CODES.map((code) => t(WAYS[code]))}
        chosen={WAY_CODES.indexOf(way)}
        onChoose={(at) => (logic.way = WAY_CODES[at]!)}
      />
      <GroupDomainsInput
        of={logic.domains}
        placeholder={t('请输入您要操作的域名，每行一个，最多1000个')}
        lines={8}
        error={logic.rules.error('domains')}
      />
      {way === '1' && <Format />}
      {(isFirst || way === '3') && <SameRecord logic={logic} />}
      {way === '4' && <Template logic={logic} />}
      <Card>
        {(isFirst || way === '3') && (
          <LineRow of={logic.record} below={t('无需特殊设置，请保持默认即可！')} />
        )}
        <FormRow label={t('是否清空原解析')}>
          <Switch
            checked={logic.isClear}
            onTap={() => (logic.isClear = !logic.isClear)}
            label={t('是否清空原解析')}
          />
        </FormRow>
        {(isFirst || way === '1') && <ChoiceResourceRow label={t('操作方式')} of={logic.operations} />}
      </Card>
      <Card>
        <FormRow label={t('功能介绍')} onTap={tellOfPage} />
      </Card>
    </FormPage>
  );
});

interface LogicProps {
  readonly logic: BatchDnsRecordsLogic;
}

/**
 * The fields for the ways "0" and "3" of `WAYS`. With way "0", all domains get the same value. With way "3", the user
 * types several values, which are distributed among the domains.
 */
const SameRecord = ({ logic }: LogicProps) => (
  <Card>
    <FieldRow
      of={logic.record}
      field="host"
      kind="domain"
      label={t('主机记录')}
      placeholder={t('多个可用逗号“,”分割 例www,@,')}
      rules={logic.rules}
    />
    <TypeRow of={logic.record} below={t('保持默认A记录即可，不了解的勿乱设置！')} />
    {logic.way === '0' ? (
      <FieldRow
        of={logic.record}
        field="value"
        kind={valueKind(logic.record.type)}
        label={t('记录值')}
        placeholder={t('请输入')}
        rules={logic.rules}
        validateOnInput
      />
    ) : (
      <FieldRow
        of={logic}
        field="values"
        kind={valueKind(logic.record.type)}
        label={t('记录值')}
        placeholder={t('一行一个记录值，最多不超过域名的个数')}
        lines={6}
        monospace
      >
        <Link tone="warning" onTap={tellOfValues}>
          {t('记录值个数不能超过域名个数')} <Icon of={iconQuestion} size={14} />
        </Link>
      </FieldRow>
    )}
  </Card>
);

/** Explains the format of a line that contains a whole record. A tap on an example copies it. */
function Format() {
  const take = (line: string) => copyToClipboard(line);
  return (
    <Card>
      <Column gap={8}>
        <Text>{t('格式：域名|主机记录|记录类型|记录值|线路类型')}</Text>
        {EXAMPLES.map((example, at) => (
          <Text key={example} tone="subtitle" size={13}>
            {t('例如{number}：', { number: at + 1 })}
            <Link onTap={() => take(example)}>{example}</Link>
          </Text>
        ))}
      </Column>
    </Card>
  );
}

const EXAMPLES = [
  'example.com|@|A|123.123.123.123|默认',
  'example.com|*|CNAME|www.example.com|电信',
  'example.com|www|A|44.55.123.111|网通',
];

const Template = ({ logic }: LogicProps) => (
  <Card>
    <FormRow label={t('解析模板')}>
      <Row gap={16}>
        <Link onTap={() => logic.manageTemplates()}>{t('管理')}</Link>
        <Link onTap={() => logic.addTemplate()}>{t('添加')}</Link>
      </Row>
    </FormRow>
    <FormRow
      label={t('选择模板')}
      onTap={() => logic.chooseTemplate()}
      error={logic.rules.error('template') ?? logic.rules.error('templateText')}
      below={
        logic.template && (
          <Field
            monospace
            kind="text" // the text stays as typed, and its values are cleaned before they are sent
            value={logic.templateText}
            onInput={(text) => (logic.templateText = text)}
            placeholder={t('一行一个记录值，最多不超过域名的个数')}
            lines={5}
          />
        )
      }
    >
      {logic.template ? <Text ellipsis>{logic.template.name}</Text> : <Text tone="hint">{t('请选择')}</Text>}
    </FormRow>
  </Card>
);

const tellOfPage = () =>
  showNotes({
    bt: t('功能介绍'),
    sm: tLines([
      '<b>功能介绍1：</b>批量解析功能，适合多域名操作。',
      '<b>功能介绍2：</b>使用本功能必须把域名DNS修改为本站解析DNS，否则无法操作。',
    ]),
  });

const tellOfValues = () =>
  showNotes({
    bt: t('记录值说明'),
    sm: [
      t(
        '将第一个域名解析到第一个记录值，按照顺序依次将域名解析到对应的记录值； 到第 {place} 个域名时，重新开始解析到第一个记录值，如此循环遍历解析； 以上可做到尽量等分域名分组解析到不同记录值，详细解析结果可看任务日志。',
        { place: inTone('error', t('[记录值个数+1]')) },
      ),
      inTone('error', t('注意：') + t('记录值个数不能超过域名个数')),
    ].join('<br><br>'),
  });
