/*
 * Shows one domain's registration data and the settings that the user can change. The logic holds
 * the loaded detail; the resource view hands it to two cards, and their taps call back into the
 * logic. One check, made with the detail and `logic.row`, decides about the management controls in
 * the bottom bar, in the registration card and in the feature card, so a change to that check
 * affects the three together. The cards keep no state of their own.
 */
import { t, tServer } from '#/base/i18n';
import { domainWhoIsLink } from '#/base/web_links';
import { openWebPage, page } from '#/navigation';
import {
  ActionBar,
  Card,
  DomainName,
  FormRow,
  Link,
  Page,
  ResourceView,
  Switch,
  Tag,
  Text,
  Tip,
  type Tone,
} from '#/ui';
import { icDomainAnalysis, icDomainMore, icDomainPush, icDomainSold } from '#/ui/pictures';
import { domainStateTone } from '#/views/domain_states';
import {
  ACTIONS,
  buildDomainDetailInlineAction,
  buildDomainDetailStatusSegments,
  hasDomainDetailPcManageEntry,
} from './domain_detail_actions';
import { DomainDetailLogic } from './domain_detail_logic';

export default page(DomainDetailLogic, function DomainDetailPage({ logic }) {
  // Read outside the ResourceView because the action bar is its sibling. While the value is
  // undefined the bar is absent, and the check below isn't called without a detail.
  const { value } = logic.detail;
  return (
    <Page title={t('域名详情')}>
      <ResourceView of={logic.detail} fields={[5, 7]}>
        {(detail) => (
          <>
            <Tip>
              {t(
                '域名到期当天，您即不再是该域名的所有者， 所以请务必在到期前续费域名，由于域名到期无法续费导致的问题本站一概不负责！',
              )}
            </Tip>
            <Registration logic={logic} detail={detail} />
            <Features logic={logic} detail={detail} />
          </>
        )}
      </ResourceView>
      {value && hasDomainDetailPcManageEntry(value, logic.row) && (
        <ActionBar
          of={[
            { text: t('解析域名'), picture: icDomainAnalysis, onTap: () => logic.openDns(0) },
            { text: t('出售域名'), picture: icDomainSold, onTap: () => logic.sell() },
            { text: t('PUSH域名'), picture: icDomainPush, onTap: () => logic.push() },
            { text: t('更多'), picture: icDomainMore, onTap: () => logic.showMore() },
          ]}
        />
      )}
    </Page>
  );
});

interface PartProps {
  readonly logic: DomainDetailLogic;
  /**
   * NonNullable, because the parts are rendered inside the ResourceView callback, which receives
   * the loaded detail. They therefore read its fields without checking for undefined.
   */
  readonly detail: NonNullable<DomainDetailLogic['detail']['value']>;
}

/**
 * The heading falls back to `ym` if `ymidn` is blank, while the Whois link takes `ym` in either
 * case. An `ifbh` of 1 offers to turn the protection off, and other values offer to turn it on.
 */
function Registration({ logic, detail }: PartProps) {
  const { ym, ymidn, zcsj, dqsj, ifbh } = detail;
  // Selects what follows the expiry date: 'wait' becomes plain text that can't be tapped, another
  // action becomes a link that passes it to `logic.act`, and an empty result shows the date alone.
  const action = buildDomainDetailInlineAction(detail, logic.row);
  return (
    <Card title={t('域名注册信息')}>
      <FormRow label={t('域名')}>
        <DomainName name={ymidn.trim() || ym} size={20} selectable />
        <Link onTap={() => openWebPage(domainWhoIsLink(ym))}>{t('Whois查询')}</Link>
      </FormRow>
      <FormRow label={t('状态')}>
        {buildDomainDetailStatusSegments(detail).map(({ code, text }) => (
          <Tag key={code} tone={domainStateTone(code)}>
            {text}
          </Tag>
        ))}
        {hasDomainDetailPcManageEntry(detail, logic.row) && (
          <Link onTap={() => logic.toggleProtection()}>{ifbh === 1 ? t('关闭保护') : t('开启保护')}</Link>
        )}
      </FormRow>
      <FormRow label={t('注册时间')}>
        <Text font="figures">{zcsj}</Text>
      </FormRow>
      <FormRow label={t('到期时间')}>
        <Text font="figures">{dqsj}</Text>
        {action === 'wait' && <Text tone="content">{t(ACTIONS.wait)}</Text>}
        {action && action !== 'wait' && <Link onTap={() => logic.act(action)}>{t(ACTIONS[action])}</Link>}
      </FormRow>
    </Card>
  );
}

/** The color of the registrant's verification state. The key is `whoiszt`. */
const CHECKED: Readonly<Record<number, Tone>> = {
  1: 'success-text',
  2: 'error-text',
  ...Object.fromEntries([0, 3, 4, 8, 9, 111].map((code) => [code, 'warning-text'])),
};

function Features({ logic, detail }: PartProps) {
  const { ymdns, ymfztxt, bz, zcs2, ifglmb } = detail;
  // Without management the template and panel rows disappear, but the DNS row stays readable and
  // just loses its tap. Group and remark don't depend on this. In the panel row, a tap on the row
  // opens the panel, while the switch toggles it.
  const isManaged = hasDomainDetailPcManageEntry(detail, logic.row);
  return (
    <Card title={t('域名功能')}>
      {isManaged && (
        <FormRow label={t('域名模板')} onTap={() => logic.changeTemplate()}>
          <Template of={detail} />
        </FormRow>
      )}
      <FormRow label={t('域名DNS')} onTap={isManaged ? () => logic.openDns(1) : undefined}>
        <Text font="names" ellipsis>
          {ymdns || '--'}
        </Text>
      </FormRow>
      <FormRow label={t('域名分组')} onTap={() => logic.changeGroup()}>
        {ymfztxt || t('未分组')}
      </FormRow>
      <FormRow label={t('域名备注')} onTap={() => logic.changeRemark()}>
        <Text ellipsis>{bz || t('暂无备注')}</Text>
      </FormRow>
      <FormRow label={t('注册商')}>{tServer(zcs2)}</FormRow>
      {isManaged && (
        <FormRow label={t('管理面板')} onTap={() => logic.openPanel()}>
          <Switch
            checked={ifglmb === 1}
            onTap={() => logic.togglePanel()}
            label={t('管理面板')}
            size={[29, 16]}
          />
        </FormRow>
      )}
    </Card>
  );
}

/**
 * Shows the template's name and, after a bar, the verification state. The color comes from
 * CHECKED: a `whoiszt` of 3 gives 'warning-text', and a code without an entry, such as 5, gives
 * 'content'.
 */
function Template({ of: { mbxx, whoiszt, whoiszt_txt } }: { readonly of: PartProps['detail'] }) {
  // The optional access is needed because this runs before the check for a missing `mbxx`. A name
  // of nothing but spaces becomes empty and is shown as the text for none.
  const name = mbxx?.mbmc.trim();
  // If this is blank, both the bar and the state are left out, so no separator stands alone after
  // the name.
  const checked = whoiszt_txt.trim();
  if (!mbxx) return <Text tone="content">{t('无')}</Text>;
  return (
    <>
      <Text ellipsis>{name || t('无')}</Text>
      {checked && (
        <>
          <Text tone="help">|</Text>
          <Text tone={CHECKED[whoiszt] ?? 'content'}>{tServer(checked)}</Text>
        </>
      )}
    </>
  );
}
