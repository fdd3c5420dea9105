import { price, RespDomainStatusModel } from '#/api/registration';
import { isSameDomain, toCompareKey } from '#/base/domain_names';
import { sum } from '#/base/money';
import { decoded } from '#/base/plain_text';
import { list, record } from '#/base/record';
import { t } from '#/base/texts';
import { derived, PagedList } from '#/state';
import { KVStorage } from '#/storage';
import { toast } from '#/ui';

const KEY = 'cache_key_domain_register_cart';
const DomainRegisterCartPageParams = record({ list: list(RespDomainStatusModel) });

/** The free domains that the user wants to register later. They stay on this device. */
class RegisterCartSc {
  /** Only what is still free can be ticked, to be registered. */
  readonly domains = new PagedList({
    rows: DomainRegisterCartPageParams(decoded(KVStorage.getString(KEY)))?.list ?? [],
    key: ({ ym }) => toCompareKey(ym),
    selectable: ({ zt }) => zt === 1,
  });

  @derived get selectedPrice(): number {
    return sum(this.domains.ticks.chosen.map(price));
  }

  @derived private get names(): ReadonlySet<string> {
    return new Set(this.domains.all.map(this.domains.key));
  }
  has = (domain: string): boolean => this.names.has(toCompareKey(domain));

  add(domain: RespDomainStatusModel): Promise<void> {
    return this.change((all) => [...all, RespDomainStatusModel.of(domain)]);
  }

  remove(...names: readonly string[]): Promise<void> {
    return this.change((all) => all.filter(({ ym }) => !names.some((name) => isSameDomain(name, ym))));
  }

  private async change(change: Parameters<typeof this.domains.change>[0]): Promise<void> {
    this.domains.change(change);
    const cart = encodeURIComponent(JSON.stringify({ list: this.domains.all }));
    toast((await KVStorage.setString(KEY, cart)) ? t('操作成功') : t('操作失败'));
  }
}

let cart: RegisterCartSc | undefined;
/** The same one for every page; made when the first needs it, as what is stored can't be read before the start. */
export const registerCart = (): RegisterCartSc => (cart ??= new RegisterCartSc());
