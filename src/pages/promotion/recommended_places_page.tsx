import {
  buyRecommendedPlace,
  getRecommendedPlaces,
  type RecommendedPlace,
} from '#/api/promotion/recommended';
import { hkString, t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { traceEvent } from '#/services/usage_events';
import { linesWithout, whenDone, action, Loaded, orReload, Rules, state } from '#/state';
import {
  ask,
  Card,
  Column,
  DomainName,
  FieldRow,
  FormPage,
  FormRow,
  LoadedPart,
  Row,
  say,
  Text,
  Tip,
  toast,
  Place,
} from '#/ui';
import { showNotes } from '#/views/notes';
import { listingDetail } from '../market/routes';

export class RecommendedPlacesLogic extends PageLogic {
  @state accessor domain = '';
  readonly places = new Loaded({ load: getRecommendedPlaces, freshFor: 0 });
  readonly rules = new Rules({ domain: () => !this.domain.trim() && t('请输入您要推荐的域名！') });

  override opened(): void {
    whenDone([this, buyRecommendedPlace], (domains) => {
      this.domain = linesWithout(this.domain, domains);
    });
  }

  /** Pays for a place, which nobody gives back: after a lost answer the list says whether it was taken. */
  @action async submit(): Promise<void> {
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    const domain = this.domain.trim();
    const question = t('一旦出价费用将扣除，不可退还，是否确定？');
    if (!(await this.own(ask)(question, { title: t('您是否确定出价300积分') }))) return;
    const answer = await orReload(this.own(buyRecommendedPlace)(domain), () => this.places.refresh());
    const isDone = answer.code === 1;
    traceEvent('go_recommend', { label: 'times' });
    traceEvent('go_recommend', { label: isDone ? 'success' : 'fail' });
    if (isDone) toast(t('出价成功'));
    else say(answer);
    await this.places.refresh();
  }
}

/** Who holds the recommended places of the market, and how to get one. */
export default page(RecommendedPlacesLogic, function RecommendedPlacesPage({ logic }) {
  return (
    <FormPage
      title={t('我要上推荐')}
      action={{ text: t('操作规则'), onTap: () => showNotes('wystj') }}
      submit={{ text: t('出价'), onTap: () => logic.submit() }}
    >
      <Tip>{t('温馨提醒：每次获取推广位已上调为：300积分。')}</Tip>
      <Card title={t('域名排名')}>
        <LoadedPart of={logic.places}>
          {({ rows }) => (
            <>
              {rows.map((place, at) => (
                <RecommendedPlaceRow key={place.id} place={place} at={at} />
              ))}
            </>
          )}
        </LoadedPart>
      </Card>
      <Card>
        <FieldRow
          of={logic}
          by="domain"
          name={t('我的域名')}
          hint={t('请输入您要推荐的域名')}
          kind="address"
        />
        <FormRow name={t('费用')}>
          <Text tone="error">{t('300积分')}</Text>
        </FormRow>
      </Card>
    </FormPage>
  );
});

/** How the server names whoever asks. */
const YOU = '您自己';

interface ItemProps {
  readonly place: RecommendedPlace;
  /** From 0 on. */
  readonly at: number;
}

function RecommendedPlaceRow({ place: { id, ym, uid, yzw }, at }: ItemProps) {
  const show = () => open(listingDetail, { data: id });
  return (
    <FormRow onTap={show}>
      <Row gap={8} grow wrap>
        <Place at={at} />
        <Row grow={130}>
          <DomainName short name={ym} size={15} selectable onTap={show} />
        </Row>
        <Column align="end">
          <Text size={13} tone={uid === YOU ? 'primary' : 'title'}>
            {t('领先UID')}：{hkString(uid)}
          </Text>
          <Text size={12} tone="subtitle">
            {t('已占位')}：{hkString(yzw)}
          </Text>
        </Column>
      </Row>
    </FormRow>
  );
}
