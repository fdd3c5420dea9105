import type { Availability } from '#/api/registration';
import { isPremium, registrationPrice } from '#/api/registration';
import { t, tServer } from '#/base/i18n';
import { domainWhoIsLink } from '#/base/web_links';
import { open, openWebPage } from '#/navigation';
import type { PagedList } from '#/state';
import { Amount, CartSwitch, FoundAction, FoundRow, Spinner, Tag, Text, type Tone } from '#/ui';
import { auctionDetail } from '../auctions/routes';
import { backorderDomains } from '../backorders/routes';
import { entrustBuy } from '../broker/routes';
import { listingDetail } from '../market/routes';
import { registerCart } from './registration_cart';

interface FoundNameRowProps<Row> {
  readonly of: Pick<PagedList<Row, unknown>, 'selection'>;
  readonly row: Row;
  readonly domain: string;
  readonly status: Availability | undefined;
  /** Whether the request for the status is still running. */
  readonly asking?: boolean;
  /** The text for a failed request. Only shown if the status has no message. */
  readonly why?: string;
  readonly onAskAgain?: () => unknown;
}

/** The color of the message, by `zt`. */
const TONES: readonly Tone[] = ['content', 'success-text', 'subtitle', 'error-text', 'link', 'warning-text'];

/** A name with its availability and the actions that are possible. */
export function FoundNameRow<Row>(props: FoundNameRowProps<Row>) {
  const {
    of: { selection },
    row,
    domain,
    status,
    asking,
    why = '',
  } = props;
  const said = status?.msg || (status?.code === 1 ? '' : why);
  return (
    <FoundRow
      domain={domain}
      selected={selection.has(row)}
      unavailable={!selection.canSelect(row)}
      onToggle={() => selection.toggle(row)}
      about={
        !asking &&
        said && (
          <>
            <Text size={12} tone={TONES[status?.zt ?? 0] ?? 'content'} ellipsis>
              {tServer(said)}
            </Text>
            {status && isPremium(status) && <Tag tone="link">{t('溢价域名')}</Tag>}
          </>
        )
      }
    >
      {asking ? <Spinner /> : <Actions {...props} />}
    </FoundRow>
  );
}

function Actions<Row>({ domain, status, onAskAgain }: FoundNameRowProps<Row>) {
  if (status?.code === -19) return null;
  if (status?.code !== 1) return <FoundAction text={t('重新查询')} onTap={onAskAgain} />;
  const { zt, id } = status;
  switch (zt) {
    case 1:
      return <Offer domain={domain} status={status} />;
    case 2:
      return (
        <>
          <FoundAction text="Whois" onTap={() => openWebPage(domainWhoIsLink(domain))} />
          <FoundAction text={t('委托购买')} onTap={() => open(entrustBuy, domain)} />
        </>
      );
    case 3:
      return (
        <FoundAction text={t('立即购买')} variant="sale" onTap={() => open(listingDetail, { data: id })} />
      );
    case 4:
      return <FoundAction text={t('立即出价')} variant="market" onTap={() => open(auctionDetail, id)} />;
    case 5:
      return (
        <FoundAction text={t('立即预订')} variant="market" onTap={() => open(backorderDomains, [domain])} />
      );
    default:
      return null;
  }
}

interface OfferProps {
  readonly domain: string;
  readonly status: Availability;
}

/** The price of a free name, and a button that adds it to the cart or removes it. */
function Offer({ domain, status }: OfferProps) {
  const cart = registerCart();
  const inCart = cart.has(domain);
  return (
    <>
      <Text size={12} tone="subtitle">
        <Amount value={registrationPrice(status)} />/{t('年')}
      </Text>
      <CartSwitch
        on={inCart}
        label={inCart ? t('移出注册清单') : t('加入注册清单')}
        onTap={() => (inCart ? cart.remove(domain) : cart.add(status))}
      />
    </>
  );
}
