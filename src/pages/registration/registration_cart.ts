import { Availability, registrationPrice } from '#/api/registration';
import { isSameDomain, toCompareKey } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { sum } from '#/base/money';
import { decodeUrlText } from '#/base/plain_text';
import { list, record } from '#/base/record';
import { derived, PagedList } from '#/state';
import { preferences } from '#/storage';
import { toast } from '#/ui';

const KEY = 'cache_key_domain_register_cart';
const DomainRegisterCartPageParams = record({ list: list(Availability) });

/** What was put aside before. Earlier carts may have a name twice. */
function stored(): readonly Availability[] {
  const domains = DomainRegisterCartPageParams(decodeUrlText(preferences.getString(KEY)))?.list ?? [];
  return [...new Map(domains.map((domain) => [toCompareKey(domain.ym), domain])).values()];
}

/** The free domains that the user wants to register later. They stay on this device. */
class RegisterCartSc {
  /** Only what is still free can be selected, to be registered. */
  readonly domains = new PagedList({
    rows: stored(),
    key: ({ ym }) => toCompareKey(ym),
    canSelect: ({ zt }) => zt === 1,
  });

  @derived get selectedPrice(): number {
    return sum(this.domains.selection.selected.map(registrationPrice));
  }

  @derived private get names(): ReadonlySet<string> {
    return new Set(this.domains.all.map(this.domains.key));
  }
  has = (domain: string): boolean => this.names.has(toCompareKey(domain));

  async add(domain: Availability): Promise<void> {
    const others = this.domains.all.filter(({ ym }) => !isSameDomain(ym, domain.ym));
    tell(await this.keep([...others, Availability.parse(domain)]));
  }

  async remove(...names: readonly string[]): Promise<void> {
    tell(await this.keep(this.without(names)));
  }

  /** These are the user's now: whoever registered them has said so. */
  async registered(...names: readonly string[]): Promise<void> {
    if (names.some(this.has)) await this.keep(this.without(names));
  }

  private without(names: readonly string[]): readonly Availability[] {
    const gone = new Set(names.map(toCompareKey));
    return this.domains.all.filter((domain) => !gone.has(this.domains.key(domain)));
  }

  private keep(domains: readonly Availability[]): Promise<boolean> {
    this.domains.change(() => domains);
    return preferences.setString(KEY, encodeURIComponent(JSON.stringify({ list: domains })));
  }
}

const tell = (isKept: boolean) => toast(isKept ? t('操作成功') : t('操作失败'));

let cart: RegisterCartSc | undefined;
/** The same one for every page; made when the first needs it, as what is stored can't be read before the start. */
export const registerCart = (): RegisterCartSc => (cart ??= new RegisterCartSc());
