import { t, tServer } from '#/base/i18n';
import { open, openWebPage, page } from '#/navigation';
import {
  Card,
  FieldRow,
  followLink,
  FormPage,
  FormRow,
  Link,
  RadioGroup,
  ResourceView,
  SafeHtml,
  Text,
} from '#/ui';
import { ticketList } from './routes';
import { TicketAddLogic } from './ticket_add_logic';
import { TicketFilesCard } from './ticket_files_card';
import { PAPERS } from './ticket_forms';

export default page(TicketAddLogic, function TicketAddPage({ logic }) {
  return (
    <FormPage
      title={t('我要提问')}
      action={{ text: t('问题列表'), onTap: () => open(ticketList) }}
      submit={{ text: t('提交'), onTap: () => logic.submit(), disabled: !logic.types.value }}
    >
      <ResourceView of={logic.types} noPull fields={[8, 4]}>
        {() => <Form logic={logic} />}
      </ResourceView>
    </FormPage>
  );
});

interface LogicProps {
  readonly logic: TicketAddLogic;
}

function Form({ logic }: LogicProps) {
  const { draft } = logic;
  const { type, spec, rules, files } = draft;
  return (
    <>
      <Card>
        <FormRow label={t('工单类型')} error={rules.error('type')} onTap={() => logic.chooseType()}>
          {type ? tServer(type.name) : <Text tone="hint">{t('请选择工单类型')}</Text>}
        </FormRow>
        <Questions logic={logic} />
        {spec.title === 'readonly' && <FormRow label={t('工单标题')}>{draft.sentTitle}</FormRow>}
        {spec.title === 'editable' && <FieldRow of={draft} field="title" kind="text" label={t('工单标题')} />}
        {spec.description && (
          <FieldRow
            of={draft}
            field="description"
            kind="text"
            label={t('详细描述')}
            placeholder={t('请详细描述您遇到的问题')}
            lines={spec.isLong ? 10 : 8}
            maxLines={spec.isLong ? 12 : 10}
          />
        )}
        {spec.showShopId && <FieldRow of={draft} field="shopId" kind="code" label={t('店铺ID')} />}
        {spec.showReason && (
          <FieldRow
            of={draft}
            field="reason"
            kind="text"
            label={t('原因')}
            placeholder={t('请输入您的原因')}
            lines={2}
            maxLines={4}
          />
        )}
        <Tip logic={logic} />
      </Card>
      {spec.attachments && <TicketFilesCard of={files} wrong={rules.error('files')} />}
    </>
  );
}

const Questions = ({ logic: { draft } }: LogicProps) => (
  <>
    {draft.type?.isbd.map(({ mc }, at) => (
      <FormRow key={at} label={tServer(mc)}>
        <RadioGroup
          choices={{ 否: 0, 是: 1 }}
          value={draft.answers[at] === 1 ? 1 : 0}
          onChoose={(answer) => {
            draft.answers = draft.answers.with(at, answer);
          }}
        />
      </FormRow>
    ))}
  </>
);

function Tip({ logic }: LogicProps) {
  const { switchLink, tip } = logic.draft.spec;
  if (switchLink) {
    return (
      <Text size={12} tone="content">
        * {t('如您可解除操作保护，请点击')}
        <Link tone="primary" onTap={() => open(switchLink)}>
          {t('自主修改')}
        </Link>
      </Text>
    );
  }
  const follow = (address: string) =>
    address === PAPERS
      ? openWebPage(logic.types.value?.jsd_bccl_doc, { openDocumentExternally: true })
      : followLink(address);
  return tip ? <SafeHtml text={tip} size={12} tone="content" linkTone="primary" onLink={follow} /> : null;
}
