/*
 * Sells a membership term, as a renewal or as a first purchase. One resource supplies the user's
 * level, the balance and the terms on offer, and the title, the button and the question follow
 * from it. The user picks a term and agrees to the terms of service, then `buy` checks both, asks
 * once more and sends the request. The purchase marks the resource as stale, because level and
 * balance have changed.
 */
import { buyMembership, getMembership, levelText, type MembershipTerm } from '#/api/agents/membership';
import { t, tServer } from '#/base/i18n';
import { webLink } from '#/base/web_links';
import { open, page, PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { action, onSuccess, reloadIfUnknown, Resource, state } from '#/state';
import {
  Amount,
  Card,
  ChoiceRow,
  Consent,
  ConsentCheckbox,
  FormPage,
  FormRow,
  requirePrice,
  ResourcePart,
  SafeHtml,
  showAnswer,
  showConfirm,
  Skeleton,
  Text,
  Tip,
  toast,
} from '#/ui';
import { recharge } from '../funds/routes';

/** The texts of the page. Current members can renew their membership, all other users can buy it. */
const WORDS = {
  member: { title: '续费高级会员', buy: '续费', question: '您是否确定要续费？' },
  other: { title: '升级高级会员', buy: '升级', question: '您是否确定开通？' },
} as const;

/**
 * The order matters: the first text is the tip at the top and the second is the help text beside
 * the balance. Both appear again as a numbered list at the bottom.
 */
const WARNINGS = [
  '高级会员一旦开通成功将无法退还，请谨慎操作！',
  '本站所有用户未经授权，不得非法采集本站数据，否则本站有权封锁您的账户。',
] as const;

export class UpgradeMembershipLogic extends PageLogic {
  readonly membership = new Resource({ load: getMembership, reloadOnShow: true }); // shows the balance after a recharge
  /**
   * Holds the id and not the term itself, because a reload brings new objects. As long as it is
   * empty, the user hasn't chosen and the first term counts.
   */
  @state private accessor chosenId = '';
  readonly consent = new Consent(
    () => [{ text: t('《高级会员服务协议》'), url: webLink('advancedVipServiceAgreementLink') }],
    () => t('请阅读并同意') + t('《高级会员服务协议》'),
  );

  /**
   * Before the data has loaded, the texts are those for a user without a membership.
   */
  get words() {
    return this.membership.value?.hy === 1 ? WORDS.member : WORDS.other;
  }
  /** The selected term. By default the first one. Undefined if the server no longer offers it. */
  get term(): MembershipTerm | undefined {
    const terms = this.membership.value?.vip_info ?? [];
    // A chosen id that is gone from the list gives undefined, not the first term. Otherwise the
    // user could pay for a term that they never picked. Example: if 'b' is chosen and a reload
    // brings only 'a' and 'c', `buy` stops and asks for a choice.
    return this.chosenId ? terms.find(({ termId }) => termId === this.chosenId) : terms[0];
  }

  choose(term: Pick<MembershipTerm, 'termId'>): void {
    this.chosenId = term.termId;
  }

  override onOpen(): void {
    // Called after each purchase of a membership, even if the page that sent the request is already closed.
    onSuccess([this, buyMembership], () => {
      // Only sets a mark. The request for new data isn't sent from here.
      this.membership.isStale = true;
    });
  }

  /**
   * The checks run from cheap to final: term, consent, price, and then the question to the user.
   * Nothing is sent before the user has agreed.
   */
  @action async buy(): Promise<void> {
    // Read once, so the price that is checked and the term that is bought belong together, even if
    // the list is reloaded while the question is open.
    const { term } = this;
    if (!term) return toast(t('请选择续费期限！'));
    if (this.consent.missing) return toast(this.consent.missing);
    // The result isn't used, so this check can stop the purchase only by throwing.
    requirePrice(term.price);
    if (!(await this.whileOpen(showConfirm)(t(this.words.question)))) return;
    // If no reply comes, the membership is loaded again so that the user can see whether the
    // purchase went through.
    const answer = await reloadIfUnknown(this.whileOpen(buyMembership)(term), () =>
      this.membership.refresh(),
    );
    trackEvent('upgrade_level', { label: 'times', attributes: { user_level: term.tipText } });
    showAnswer(answer);
    this.close();
  }
}

export default page(UpgradeMembershipLogic, function UpgradeMembershipPage({ logic }) {
  const { membership, words, term } = logic;
  const toRecharge = () => open(recharge, {});
  return (
    <FormPage
      title={t(words.title)}
      action={{ text: t('在线充值'), onTap: toRecharge }}
      consent={<ConsentCheckbox of={logic.consent} />}
      submit={{ text: t(words.buy), onTap: () => logic.buy(), disabled: !membership.value }}
    >
      <Tip>{t(WARNINGS[0])}</Tip>
      <ResourcePart of={membership} height={297} skeleton={<Skeleton of="fields" fields={[3, 2]} />}>
        {(info) => {
          // `detail` may be empty, and the brackets are then left out. It is compared with '永久' as
          // levelText returns it, so a change of that text there also changes the colour here. The
          // choices carry whole terms as values, which is why the selected term can be passed on
          // as it is.
          const [level, detail] = levelText(info);
          return (
            <>
              <Card>
                <FormRow label={t('目前用户组')}>
                  {level}
                  {detail && <Text tone={detail === '永久' ? 'link' : 'content'}>({detail})</Text>}
                </FormRow>
                <ChoiceRow
                  label={t('选择期限')}
                  choices={info.vip_info.map((value) => ({
                    value,
                    label: tServer(`${value.termText}(${value.termNote})`),
                  }))}
                  value={term}
                  onChoose={(chosen) => logic.choose(chosen)}
                />
                <FormRow label={t('所需费用')} help={tServer(term?.tipText ?? '')}>
                  <Amount value={term?.price} unit="元" />
                </FormRow>
              </Card>
              <Card>
                <FormRow
                  label={t('账户可用余额')}
                  help={t(WARNINGS[1])}
                  onTap={toRecharge}
                  tapLabel={t('点击充值')}
                >
                  <Amount value={info.kqian} unit="元" tone="title" />
                  <Text tone="link">{t('点击充值')}</Text>
                </FormRow>
              </Card>
            </>
          );
        }}
      </ResourcePart>
      <Card title={t('高级会员权限明细')}>
        <SafeHtml
          size={13}
          text={[
            ...WARNINGS.map((warning, at) => `${at + 1}、${t(warning)}`),
            `<a href="${webLink('seniorMemberAuthorityLink')}">${t('查看高级会员权限明细')}</a>`,
          ].join('<br>')}
        />
      </Card>
    </FormPage>
  );
});
