/*
 * Lists the domains that hold a recommended place and lets the user pay 300 points for one. The
 * logic keeps the typed domain, the ranking and the check of the input. Submitting runs in a fixed
 * order: check, confirmation, payment, message, reload of the ranking. The ranking also reloads
 * when the page is shown again.
 */
import {
  buyRecommendedPlace,
  getRecommendedPlaces,
  type RecommendedPlace,
} from '#/api/promotion/recommended';
import { t, tServer } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { action, reloadIfUnknown, Resource, state, Validator } from '#/state';
import {
  Card,
  Column,
  DomainName,
  FieldRow,
  FormPage,
  FormRow,
  RankBadge,
  ResourcePart,
  Row,
  showAnswer,
  showConfirm,
  Text,
  Tip,
  toast,
} from '#/ui';
import { showNotes } from '#/views/notes';
import { listingDetail } from '../market/routes';

export class RecommendedPlacesLogic extends PageLogic {
  @state accessor domain = '';
  readonly places = new Resource({ load: getRecommendedPlaces, reloadOnShow: true });
  /**
   * Gives the message if the domain is missing, otherwise false. Blanks alone count as missing,
   * because `submit` sends the trimmed text.
   */
  readonly rules = new Validator({ domain: () => !this.domain.trim() && t('请输入您要推荐的域名！') });

  /**
   * Pays for a recommended place. The payment can't be refunded. If no reply comes, the list reloads and shows whether
   * the user has got the place.
   */
  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    // Read before the dialog opens, so the domain that is paid for is the one that was checked,
    // even if the field changes in the meantime.
    const domain = this.domain.trim();
    const question = t('一旦出价费用将扣除，不可退还，是否确定？');
    if (!(await this.whileOpen(showConfirm)(question, { title: t('您是否确定出价300积分') }))) return;
    const answer = await reloadIfUnknown(this.whileOpen(buyRecommendedPlace)(domain), () =>
      this.places.refresh(),
    );
    const isDone = answer.code === 1;
    // Each answered attempt sends two events: 'times' for the attempt itself, then 'success' or
    // 'fail'. A declined confirmation isn't counted, because `submit` has already returned by
    // then.
    trackEvent('go_recommend', { label: 'times' });
    trackEvent('go_recommend', { label: isDone ? 'success' : 'fail' });
    if (isDone) toast(t('出价成功'));
    else showAnswer(answer);
    // Runs after a refusal too, so the user decides about another attempt with the current ranking
    // in view.
    await this.places.refresh();
  }
}

/** Shows the domains in the recommended places of the market, and lets the user pay for a place. */
export default page(RecommendedPlacesLogic, function RecommendedPlacesPage({ logic }) {
  return (
    <FormPage
      title={t('我要上推荐')}
      action={{ text: t('操作规则'), onTap: () => showNotes('wystj') }}
      submit={{ text: t('出价'), onTap: () => logic.submit() }}
    >
      <Tip>{t('温馨提醒：每次获取推广位已上调为：300积分。')}</Tip>
      <Card title={t('域名排名')}>
        <ResourcePart of={logic.places} height={444}>
          {({ rows }) => (
            <>
              {rows.map((place, at) => (
                <RecommendedPlaceRow key={place.id} place={place} at={at} />
              ))}
            </>
          )}
        </ResourcePart>
      </Card>
      <Card>
        <FieldRow
          of={logic}
          field="domain"
          label={t('我的域名')}
          placeholder={t('请输入您要推荐的域名')}
          kind="domain"
        />
        <FormRow label={t('费用')}>
          <Text tone="error">{t('300积分')}</Text>
        </FormRow>
      </Card>
    </FormPage>
  );
});

/** The server sends this text instead of the account id if the place belongs to the user. */
const YOU = '您自己';

interface ItemProps {
  readonly place: RecommendedPlace;
  /** The position in the list, from 0. */
  readonly at: number;
}

/**
 * The colour depends on the raw `uid`, and only the displayed text goes through `tServer`. If the
 * translated text were compared with YOU, the user's own place would lose its colour in another
 * language.
 */
function RecommendedPlaceRow({ place: { id, ym, uid, yzw }, at }: ItemProps) {
  const show = () => open(listingDetail, { data: id });
  return (
    <FormRow onTap={show}>
      <Row gap={8} grow wrap justify="end">
        <RankBadge at={at} />
        <Row grow={130}>
          <DomainName ellipsis name={ym} size={15} selectable onTap={show} />
        </Row>
        <Column align="end">
          <Text size={13} tone={uid === YOU ? 'primary' : 'title'}>
            {t('领先UID')}：{tServer(uid)}
          </Text>
          <Text size={12} tone="subtitle">
            {t('已占位')}：{tServer(yzw)}
          </Text>
        </Column>
      </Row>
    </FormRow>
  );
}
