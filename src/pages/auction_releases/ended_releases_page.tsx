import {
  confirmDelivery,
  endTime,
  getEndedReleases,
  getOwedFee,
  payFee,
  type Release,
} from '#/api/auction_releases/releases';
import { toDisplayDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { amountText, isPriceKnown } from '#/base/money';
import type { JsonObject } from '#/base/record';
import { endedReleasesChanged } from '#/base/topics';
import { open, openAddress, page, PageLogic } from '#/navigation';
import { settlementAddress } from '#/services/settlement_address';
import { action, PagedList } from '#/state';
import { Amount, confirmAndSend, escapeHtml, RecordCard, toast, type Tone } from '#/ui';
import { batchExport } from '../portfolio/routes';
import { namesOf, priceFacts, ReleaseList } from './release_list';
import { endedRules } from './release_rules';
import { payReleaseFees } from './routes';

export class EndedReleasesLogic extends PageLogic<JsonObject> {
  readonly releases = new PagedList({
    load: getEndedReleases,
    key: ({ id }) => id,
    query: this.args,
    reloadOn: [endedReleasesChanged],
  });

  /** Confirms that the domain can be handed over to its buyer. */
  @action async confirmDelivery({ ym }: Release): Promise<void> {
    const name = escapeHtml(toDisplayDomain(ym));
    const question = t('您确认交割域名:{name}，并确定当前域名已经在您的帐号下?', { name });
    await this.whileOpen(confirmAndSend)(
      question,
      () => this.whileOpen(confirmDelivery)(ym),
      this.releases,
      t('交割域名成功'),
    );
  }

  @action async payFee({ ym }: Release): Promise<void> {
    const { data } = await this.whileOpen(getOwedFee.with({ loading: '' }))(ym);
    if (!data || !isPriceKnown(data.qian)) return toast(t('数据异常，请重试'));
    const question = t('您确认支付{fee}元流拍费吗？', { fee: escapeHtml(amountText(data.qian)) });
    const coupons = `<a href="yhq?lx=7">${t('购买流拍券')}</a>`;
    await this.whileOpen(confirmAndSend)(
      question + coupons,
      () => this.whileOpen(payFee)(ym),
      this.releases,
      t('流拍费支付成功'),
    );
  }

  /** A domain that was unsold twice has two rows. Its fee is sent only once, because the request names only the domain. */
  async payFees(selected: readonly Release[]): Promise<void> {
    await this.open(payReleaseFees, [...new Set(namesOf(selected))]);
  }
}

/** Lists the auctions that have ended, with or without a sale. */
export default page(EndedReleasesLogic, function EndedReleasesPage({ logic }) {
  return (
    <ReleaseList
      title={t('已结束的域名')}
      rules={{ title: t('温馨提示'), text: endedRules() }}
      of={logic.releases}
      row={(release) => <EndedReleaseCard logic={logic} release={release} />}
      operations={{
        支付流拍费验证: (selected) => logic.payFees(selected),
        批量导出: (selected) => open(batchExport, namesOf(selected)),
      }}
    />
  );
});

const TONES: Readonly<Record<number, Tone>> = { 1: 'success', 4: 'warning', 5: 'error' };
const TO_DELIVER = 4;

const owesFee = ({ sfzt, zt }: Release): boolean => sfzt >= 8 && sfzt <= 11 && zt === 0;

interface ItemProps {
  readonly logic: EndedReleasesLogic;
  readonly release: Release;
}

function EndedReleaseCard({ logic, release }: ItemProps) {
  const { ym, sfzt, sfzt_txt, qian, cbqian, scsj } = release;
  const yuan = (value: string) => <Amount value={value} size={13} tone="title" />;
  return (
    <RecordCard
      of={logic.releases}
      row={release}
      domain={ym}
      state={{ text: tServer(sfzt_txt), tone: TONES[sfzt] ?? 'subtitle' }}
      onTap={() => openAddress(settlementAddress(toDisplayDomain(ym)))}
      facts={[
        ...priceFacts(release),
        { name: t('实际成交价'), value: yuan(qian) },
        { name: t('实收金额'), value: yuan(cbqian) },
        { name: t('释放日期'), value: scsj },
        { name: t('结束时间'), value: t(endTime(release)), wide: true },
      ]}
      actions={[
        sfzt === TO_DELIVER
          ? { text: t('交割域名'), onTap: () => logic.confirmDelivery(release), primary: true }
          : owesFee(release) && { text: t('支付流拍费'), onTap: () => logic.payFee(release), primary: true },
      ]}
    />
  );
}
