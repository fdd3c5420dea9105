import { canBeHidden, type DomainFact, offlineBidState } from '#/api/auctions/auctions';
import { t, tServer } from '#/base/i18n';
import { amountText } from '#/base/money';
import { domainOverviewLink, webLink } from '#/base/web_links';
import { openWebPage } from '#/navigation';
import { user } from '#/services/user';
import { Button, Card, FormRow, HelpButton, Icon, Link, SafeHtml, showAlert, Switch, Text } from '#/ui';
import { iconEdit } from '#/ui/pictures';
import { tellOfflineRules } from '#/views/bid_rules';
import type { AuctionDetailLogic } from './auction_detail_logic';

interface LogicProps {
  readonly logic: AuctionDetailLogic;
}

/** Shows the details of an auction, and the user's own settings for it. */
export function AuctionInfo({ logic }: LogicProps) {
  const { bz_sc, ym, jj, jssj, lxuid_sc, dlqian, lxurl, xqian, sclx_ts, sclx_txt, xdata, yd } =
    logic.auction.value!;
  const { isAgent } = user;
  const facts = xdata.filter((fact) => canBeHidden(fact) || logic.showsAgentInfo);
  return (
    <>
      <Card>
        <FormRow label={t('我的备注')}>
          {bz_sc || t('暂无备注')}
          <Button variant="bare" label={t('修改备注')} onTap={() => logic.editRemark()}>
            <Icon of={iconEdit} size={18} />
          </Button>
        </FormRow>
        <FormRow label={t('域名简介')}>
          <Link onTap={() => openWebPage(domainOverviewLink(ym))}>{tServer(jj) || t('暂无简介')}</Link>
        </FormRow>
        <FormRow label={t('结束时间')}>{jssj}</FormRow>
        <FormRow label={t('当前领先')}>
          {lxuid_sc}{' '}
          {dlqian !== undefined && dlqian >= 1 && t('代理价({price})', { price: amountText(dlqian) })}
          {lxurl && <Link onTap={() => openWebPage(lxurl)}>{t('为什么保密？')}</Link>}
        </FormRow>
        <FormRow label={t('加价幅度')}>{t('{price}元', { price: amountText(xqian) })}</FormRow>
        {sclx_ts && (
          <FormRow label={t('类型说明')} onTap={() => showAlert(tServer(sclx_ts), { ok: t('我知道了') })}>
            {t('{type}删除类型', { type: tServer(sclx_txt) })}
          </FormRow>
        )}
      </Card>
      {isAgent && facts.length > 0 && (
        <Card>
          {facts.map((fact) => (
            <AgentFact key={fact.k} of={fact} logic={logic} />
          ))}
        </Card>
      )}
      <Card>
        <FormRow label={t('竞价说明')} onTap={() => openWebPage(webLink('domainBidRuleLink'))} />
        {isAgent && yd !== 0 && <Offline logic={logic} />}
      </Card>
    </>
  );
}

/** A row with a fact that only agents see. One of these rows has a switch, which hides the facts in all these rows. */
const AgentFact = ({ of: fact, logic }: LogicProps & { readonly of: DomainFact }) => (
  <FormRow label={tServer(fact.k)}>
    {logic.showsAgentInfo && <SafeHtml text={tServer(fact.v)} onLink={(address) => openWebPage(address)} />}
    {canBeHidden(fact) && (
      <Switch
        checked={logic.showsAgentInfo}
        onTap={() => (logic.showsAgentInfo = !logic.showsAgentInfo)}
        label={tServer(fact.k)}
      />
    )}
  </FormRow>
);

/** Shows the offline bid: the budget up to which the server bids while the user is away. */
function Offline({ logic }: LogicProps) {
  const auction = logic.auction.value!;
  const zt = offlineBidState(auction);
  const isSet = zt !== 'unOpen';
  const change = () => (zt === 'running' ? logic.changeBudget() : logic.endOffline());
  return (
    <FormRow
      label={t('离线竞价')}
      below={{ running: t('正在等待程序运行。'), closed: tServer(auction.lxjj_sm), unOpen: undefined }[zt]}
    >
      {isSet && (
        <Text>
          {t('您预算：')}
          <Link onTap={change}>{amountText(auction.lxjj_zdcj)}</Link>
          {t('元')}
        </Text>
      )}
      <HelpButton tone="content" onTap={tellOfflineRules} />
      <Switch checked={isSet} onTap={() => logic.toggleOffline()} label={t('离线竞价')} />
    </FormRow>
  );
}
