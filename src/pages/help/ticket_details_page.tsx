import type { TicketEntry } from '#/api/help';
import { t, tServer } from '#/base/i18n';
import { page } from '#/navigation';
import {
  Button,
  Card,
  ChatMessage,
  Column,
  FactList,
  Heading,
  Page,
  ResourceView,
  Row,
  SafeHtml,
  Text,
} from '#/ui';
import { avatar, icKefuAvatar } from '#/ui/pictures';
import { TicketDetailsLogic } from './ticket_details_logic';
import { ticketTone } from './ticket_tone';

interface LogicProps {
  readonly logic: TicketDetailsLogic;
}

export default page(TicketDetailsLogic, function TicketDetailsPage({ logic }) {
  const { ticket } = logic;
  return (
    <Page
      title={t('查看工单')}
      action={{ text: t('刷新'), onTap: () => ticket.refresh(), hidden: !!ticket.loading }}
      loading={!!ticket.loading}
      bottom={logic.isOpen && <Answers logic={logic} />}
    >
      <ResourceView of={ticket}>
        {({ list }) => (
          <>
            <Head logic={logic} />
            <Column padding={[8, 16]}>
              <Heading>{t('沟通记录')}</Heading>
            </Column>
            {list.map((said, at) => (
              <Said key={at} of={said} isLast={at === list.length - 1} logic={logic} />
            ))}
          </>
        )}
      </ResourceView>
    </Page>
  );
});

const Answers = ({ logic }: LogicProps) => (
  <>
    {logic.ticket.value?.gb === 1 && (
      <Button variant="plain" wide onTap={() => logic.closeTicket()}>
        {t('关闭工单')}
      </Button>
    )}
    <Button wide onTap={() => logic.addComment()}>
      {t('追加留言')}
    </Button>
  </>
);

function Head({ logic }: LogicProps) {
  const { bt, zt, zt_txt, lx, sj } = logic.ticket.value!;
  const state = <Text tone={ticketTone(zt)}>{tServer(zt_txt)}</Text>;
  return (
    <Card>
      <Column gap={8}>
        <Row justify="space-between">
          <Heading>{t('工单详情')}</Heading>
          {logic.canUrge && (
            <Button variant="plain" size="small" onTap={() => logic.urge()}>
              {t('催单')}
            </Button>
          )}
        </Row>
        <FactList
          of={[
            { name: t('工单标题'), value: bt, wide: true },
            { name: t('处理状态'), value: state, wide: true },
            { name: t('工单类型'), value: tServer(lx), wide: true },
            { name: t('提交时间'), value: sj, wide: true },
          ]}
        />
      </Column>
    </Card>
  );
}

interface SaidProps extends LogicProps {
  readonly of: TicketEntry;
  readonly isLast: boolean;
}

function Said({ of: said, isLast, logic }: SaidProps) {
  const { nr, fj, sj, jie, lx } = said;
  const own = lx === '0';
  const lifted = jie === '1';
  const about = own ? (
    <>
      <Text size={12} tone={lifted ? 'success-text' : 'warning-text'}>
        {lifted ? t('操作保护已解除') : t('操作保护未解除')}
      </Text>{' '}
      {sj}
    </>
  ) : (
    `${t('在线客服-小澜')} ${sj}`
  );
  const note =
    isLast && !own
      ? t('感谢您对本站的关注与支持! 问题还没解决? 您可以继续追加问题，或联系本站客服QQ。')
      : undefined;
  return (
    <ChatMessage isOwn={own} picture={own ? avatar : icKefuAvatar} about={about} note={note}>
      <SafeHtml
        text={nr}
        size={15}
        tone="title"
        linkTone="link"
        pictures={!own}
        onLink={(address, attributes) => logic.follow(said, address, attributes)}
      />
      {fj && (
        <Row>
          <Text size={13} tone="link">
            {fj}
          </Text>
        </Row>
      )}
    </ChatMessage>
  );
}
