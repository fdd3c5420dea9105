/*
 * Lists the agent's invitation codes in one tab for unused and one for used codes, and creates new
 * ones. Each tab has its own logic with a paged list, whose query is the kind of the tab. The
 * page's logic reaches into the list of unused codes: it takes the explanation text from there and
 * refreshes it after a code was requested. Shared links are built from a code by `linkOf`.
 */
import { createInvitation, getInvitations, type Invitation } from '#/api/agents/agents';
import { t, tServer } from '#/base/i18n';
import { settings } from '#/base/settings';
import { Logic, page, PageLogic, Tabs } from '#/navigation';
import { action, PagedList, reloadIfUnknown } from '#/state';
import {
  Amount,
  Button,
  copyToClipboard,
  Footer,
  Icon,
  Link,
  List,
  Page,
  RecordCard,
  TabView,
  Tag,
  Text,
  toast,
} from '#/ui';
import { iconQuestion } from '#/ui/pictures';
import { showNotes } from '#/views/notes';

/** "0" for unused invitation codes, "1" for used ones. */
type Kind = '0' | '1';
/**
 * "0" has to stay first, because `unused` takes the logic of the first tab.
 */
const KINDS: readonly Kind[] = ['0', '1'];
const TITLES: Readonly<Record<Kind, string>> = { 0: '我的邀请码', 1: '已使用' };

class InvitationsTabLogic extends Logic<Kind> {
  readonly codes = new PagedList({
    load: getInvitations,
    // Falls back to the code itself if `id` is empty or 0, so that such rows don't share one key.
    key: ({ id, yqm }) => id || yqm,
    query: this.args,
  });
}

export class InvitationsLogic extends PageLogic {
  readonly tabs = new Tabs<Kind, InvitationsTabLogic>(this, KINDS, InvitationsTabLogic);

  private get unused() {
    return this.tabs.logics[0]!.codes;
  }

  /**
   * The text arrives with the list of unused codes, so there is nothing to show before that list
   * has loaded.
   */
  explain(): Promise<void> {
    return this.whileOpen(showNotes)({ bt: t('邀请金牌账户说明'), sm: tServer(this.unused.extra?.sm ?? '') });
  }

  @action async createCode(): Promise<void> {
    // A request can end without a known result. The refresh passed here lets the list show whether
    // a code was created after all.
    const { data: code, msg } = await reloadIfUnknown(this.whileOpen(createInvitation)(), () =>
      this.unused.refresh(),
    );
    const said = tServer(msg);
    // The returned code decides whether the creation worked, not the message. A message from the
    // server replaces the default text in both cases, and after a success the hint about pasting
    // the link is added to it.
    if (code)
      await copyToClipboard(linkOf(code), (said || t('邀请码生成成功')) + t('，您可以直接粘贴复制分享'));
    else toast(said || t('邀请码生成失败'));
    // Follows both branches, so the list is also reloaded if the reply contained no code.
    await this.unused.refresh();
  }
}

/** Returns the link to the web page on which a user can open a gold account with the code. */
const linkOf = (code: string) => `${settings.API_URL}user/#/agent_kai/yqm=${code}`;

const copyLink = ({ yqm }: Invitation): Promise<void> =>
  copyToClipboard(linkOf(yqm), t('邀请链接复制成功，您可以直接粘贴复制分享'));

export default page(InvitationsLogic, function InvitationsPage({ logic }) {
  // The button for a new code appears only in tab "0", whose list `createCode` refreshes.
  return (
    <Page
      title={t('邀请金牌')}
      end={
        <Button variant="bare" onTap={() => logic.explain()} label={t('说明')}>
          <Icon of={iconQuestion} size={20} />
        </Button>
      }
    >
      <TabView of={logic.tabs} title={(kind) => t(TITLES[kind])}>
        {({ codes, args: kind }) => (
          <>
            <List of={codes} row={(code) => <InvitationCard code={code} />} />
            {kind === '0' && (
              <Footer>
                <Button wide onTap={() => logic.createCode()}>
                  {t('生成邀请码')}
                </Button>
              </Footer>
            )}
          </>
        )}
      </TabView>
    </Page>
  );
});

function InvitationCard({ code }: { readonly code: Invitation }) {
  const { zt, zt_txt, qian, dlqian, sj } = code;
  const state = tServer(zt_txt);
  // `zt` is compared as a number here, while the kind of a tab is text. Only a code with state 0
  // gets the link to copy; for other codes the state text takes the place of the title.
  const isFree = zt === 0;
  return (
    <RecordCard
      title={
        isFree ? (
          <>
            <Text size={15} bold>
              {t('金牌账户邀请码')}
            </Text>
            <Tag tone="primary">{state}</Tag>
          </>
        ) : (
          state
        )
      }
      state={isFree && <Link onTap={() => copyLink(code)}>{t('复制邀请链接')}</Link>}
      facts={[
        { name: t('服务费'), value: <Amount value={qian} size={13} unit="元" tone="title" /> },
        { name: t('折扣'), value: <Amount value={dlqian} size={13} unit="元" tone="title" /> },
        { name: t('生成时间'), value: sj, wide: true },
      ]}
    />
  );
}
