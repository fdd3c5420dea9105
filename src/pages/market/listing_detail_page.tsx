import {
  canAskBroker,
  canMakeOffer,
  expectedPrice,
  hasExpectedPrice,
  isOfferOpen,
  isOfferRefused,
  isOnSale,
  type ListingDetail,
  offeredAmount,
  ownOffer,
} from '#/api/market/details';
import { isPriceGuaranteed } from '#/api/market/guarantee';
import { t, tServer } from '#/base/i18n';
import { amountText } from '#/base/money';
import { domainOverviewLink, webLink } from '#/base/web_links';
import { open, openWebPage, page } from '#/navigation';
import { purchaseList } from '#/services/purchase_list';
import { user } from '#/services/user';
import {
  Amount,
  Button,
  Card,
  Chip,
  Column,
  escapeHtml,
  FormRow,
  HelpButton,
  Icon,
  IconGrid,
  inTone,
  Link,
  Page,
  ResourceView,
  Row,
  SafeHtml,
  showAlert,
  Statistics,
  Text,
  Tip,
  useAutoLoad,
} from '#/ui';
import { icBaojia, iconDomainCart } from '#/ui/pictures';
import { DomainHeader } from '#/views/domain_header';
import { entrustBuy } from '../broker/routes';
import { ticketAdd } from '../help/routes';
import { offersMade } from '../offers/routes';
import { shopHome } from '../shops/routes';
import { ListingDetailLogic, SafeCheck } from './listing_detail_logic';
import { showPoster } from './poster';

export default page(ListingDetailLogic, function ListingDetailPage({ logic }) {
  const { isAside } = logic;
  useAutoLoad(purchaseList);
  return (
    <Page
      title={t('一口价详情')}
      end={
        <Button variant="bare" onTap={() => logic.showAside()}>
          <Row gap={4}>
            <Icon of={iconDomainCart} size={16} />
            {t('购买清单')}({purchaseList.count})
          </Row>
        </Button>
      }
      bottom={
        logic.isOnSale && (
          <>
            <Button variant={isAside ? 'outline' : 'plain'} wide onTap={() => logic.toggleAside()}>
              {isAside ? t('移除购买清单') : t('加入购买清单')}
            </Button>
            <Button wide onTap={() => logic.buy()}>
              {t('立即购买')}
            </Button>
          </>
        )
      }
    >
      <ResourceView of={logic.listing} fields={[3, 5, 9]}>
        {(listing) => <ListingHead logic={logic} listing={listing} />}
      </ResourceView>
    </Page>
  );
});

interface PartProps {
  readonly logic: ListingDetailLogic;
  readonly listing: ListingDetail;
}

const ListingHead = ({ logic, listing }: PartProps) => (
  <>
    <DomainHeader
      name={listing.ym}
      icons={listing.jj_icon2}
      capitalL
      chips={
        user.isSignedIn && (
          <Chip tinted onTap={() => logic.toggleFollow()}>
            {listing.gz === 1 ? t('已关注') : t('关注')}
          </Chip>
        )
      }
    >
      <Price logic={logic} listing={listing} />
      <State listing={listing} />
    </DomainHeader>
    <Safety logic={logic} />
    <About listing={listing} />
  </>
);

const Price = ({ logic, listing }: PartProps) => {
  const { zttxt, qian } = listing;
  const more = canMakeOffer(listing) ? (
    <>
      <Link onTap={() => logic.offer(listing)}> {t('砍价')} </Link>
      <HelpButton size={14} label={t('砍价说明')} onTap={() => openWebPage(webLink('ykjKanjiaLink'))} />
    </>
  ) : (
    isPriceGuaranteed(listing) && (
      <Button variant="bare" label={t('保价说明')} onTap={tellOfGuarantee}>
        <Icon of={icBaojia} size={16} color="var(--warning)" />
      </Button>
    )
  );
  return (
    <Statistics
      of={[
        {
          name: t('当前状态'),
          value: (
            <Text size={20} lineHeight={32} bold>
              {tServer(zttxt)}
            </Text>
          ),
        },
        {
          name: (
            <Row gap={4} justify="center">
              {t('域名价格')} {more}
            </Row>
          ),
          value:
            qian === '保密' ? (
              <Text size={20} lineHeight={32} tone="error" bold>
                {t('保密')}
              </Text>
            ) : (
              <Amount value={qian} size={24} unit="元" tone="error" />
            ),
        },
      ]}
    />
  );
};

const tellOfGuarantee = () =>
  showAlert(t('该域名系统已锁定价格，卖家已确保此价格是全网最低价。'), {
    title: t('保价说明'),
    ok: t('好的，我已知晓'),
  });

/** A tip for the user: the state of their offer, or how the registrar can help to buy the domain. */
function State({ listing }: Pick<PartProps, 'listing'>) {
  const { ym, zt, zttxt, mj_sj } = listing;
  const strong = (value: string) => inTone('error', escapeHtml(amountText(value)));
  const entrust = () => open(entrustBuy, ym);
  if (!isOnSale(listing)) {
    const state = zt === '2' ? tServer(zttxt) : t('已出售(出售时间：{time})', { time: mj_sj });
    return (
      <Tip kind="quiet" persistent onLink={entrust}>
        {`${t('该域名{state}，但您还可以申请：', { state: escapeHtml(state) })}<a href="wtgb">${t('委托购买')}</a>`}
      </Tip>
    );
  }
  if (isOfferOpen(listing)) {
    const how = `<a href="jyzt">${escapeHtml(tServer(ownOffer(listing)?.jyzt_txt ?? ''))}</a>`;
    return (
      <Tip persistent onLink={() => open(offersMade)}>
        {`${t('您已提交报价{price}元，正在', { price: strong(offeredAmount(listing)) })}${how}`}
      </Tip>
    );
  }
  if (isOfferRefused(listing)) {
    return (
      <Tip persistent>
        {hasExpectedPrice(listing)
          ? t('卖家最低考虑{price}元的报价，您若接受请重新提交报价！', {
              price: strong(expectedPrice(listing)),
            })
          : t('卖家拒绝了您的{price}元报价，您可以考虑提高报价再次提交！', {
              price: strong(offeredAmount(listing)),
            })}
      </Tip>
    );
  }
  if (!canAskBroker(listing)) return null;
  return (
    <Tip kind="quiet" persistent onLink={entrust}>
      {`${t('价格太高吗？您还可以：')}<a href="wtyj">${t('委托议价')}</a>`}
    </Tip>
  );
}

const Safety = ({ logic }: Pick<PartProps, 'logic'>) => (
  <Card title={t('安全检测')}>
    <Column gap={10}>
      <Text size={12} tone="content">
        {t('第三方数据检测仅供参考，购买前务必自行判断')}
      </Text>
      <IconGrid
        round
        of={(Object.keys(SafeCheck) as SafeCheck[]).map((check) => {
          const { title, picture } = SafeCheck[check];
          const text = logic.findings[check]?.text ?? t(title);
          return {
            text: <SafeHtml text={text} size={12} lineHeight={18} />,
            picture,
            onTap: () => logic.check(check),
          };
        })}
      />
    </Column>
  </Card>
);

function About({ listing }: Pick<PartProps, 'listing'>) {
  const { ym, jj, zt, mjid, uid, zcsj, dqsj, dbsj, dbsjsm, zcs, rq, dpurl, tuihb2 } = listing;
  const seller = mjid || uid;
  const isKnown = jj.trim() !== '' && jj !== '暂无';
  return (
    <Card title={t('域名详情')}>
      <FormRow
        label={t('域名属性')}
        below={
          <SafeHtml
            size={12}
            tone="content"
            text={`(${t('数据仅供参考，我们不保证100%准确。如该域名交易存在违规内容，请')}<a href="jubao">${t('举报')}</a>)`}
            onLink={() => open(ticketAdd)}
          />
        }
      >
        {isKnown ? <Link onTap={() => openWebPage(domainOverviewLink(ym))}>{tServer(jj)}</Link> : tServer(jj)}
      </FormRow>
      {zt !== '1' && (
        <FormRow label={t('域名所属')}>
          <Link onTap={() => open(shopHome, { dpid: seller, dpurl })}>ID:{seller}</Link>
        </FormRow>
      )}
      <FormRow label={t('注册时间')}>{zcsj}</FormRow>
      <FormRow label={t('到期时间')}>{dqsj}</FormRow>
      <FormRow
        label={tServer(dbsjsm.trim()) || t('得标日期')}
        below={t('（仅用于转出本站的时间参考，一般为得标60天后可转出）')}
      >
        {dbsj}
      </FormRow>
      <FormRow label={t('实际注册商')}>{tServer(zcs)}</FormRow>
      <FormRow label={t('浏览次数')}>
        {t('{count}次', { count: rq })}
        {tuihb2 && <Link onTap={() => showPoster(tuihb2)}>{t('生成推广海报')}</Link>}
      </FormRow>
    </Card>
  );
}
