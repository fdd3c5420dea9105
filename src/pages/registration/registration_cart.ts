import { Availability, registrationPrice } from '#/api/registration';
import { isSameDomain, toCompareKey } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { sum } from '#/base/money';
import { decodeUrlText } from '#/base/plain_text';
import { list, record } from '#/base/record';
import { app } from '#/navigation';
import { createFor, derived, PagedList } from '#/state';
import { preferences } from '#/storage';
import { toast } from '#/ui';

const KEY = 'cache_key_domain_register_cart';
const DomainRegisterCartPageParams = record({ list: list(Availability) });

/** Loads the stored cart without duplicates: an old cart can contain the same name twice. */
function stored(): readonly Availability[] {
  const domains = DomainRegisterCartPageParams(decodeUrlText(preferences.getString(KEY)))?.list ?? [];
  return [...new Map(domains.map((domain) => [toCompareKey(domain.ym), domain])).values()];
}

/** The free names that the user wants to register later. They are only stored on this device. */
class RegistrationCart {
  /** Names that are no longer free can't be selected, because they can't be registered. */
  readonly domains = new PagedList({
    rows: stored(),
    key: ({ ym }) => toCompareKey(ym),
    canSelect: ({ zt }) => zt === 1,
  });

  /** The total price of the selected names. An unknown price counts as 0. */
  @derived get selectedPrice(): number {
    return sum(this.domains.selection.selected.map((domain) => registrationPrice(domain) ?? 0));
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

  /** Removes names after their registration. It shows no toast, because the caller shows the result. */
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

let cart: RegistrationCart | undefined;
/**
 * Returns the cart, which all pages share. It is created at the first call, because the stored data can't be read
 * before the app has started.
 */
export const registerCart = (): RegistrationCart => (cart ??= createFor(app, () => new RegistrationCart()));
