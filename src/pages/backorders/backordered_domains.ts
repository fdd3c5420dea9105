import { toCompareKey } from '#/base/domain_names';
import { batch, derived, DomainLines, type FormCalls, state, uniqueLines } from '#/state';

/** The endings under which a domain can be ordered. */
const ENDINGS = new Set(
  `com net org biz info name mobi tel xxx ac ag am asia at co be bz ca cc ch cm cx cz de ac.cn bj.cn sh.cn tj.cn cq.cn
  he.cn sx.cn nm.cn ln.cn jl.cn hl.cn js.cn zj.cn ah.cn fj.cn jx.cn sd.cn ha.cn hb.cn hn.cn gd.cn gx.cn hi.cn sc.cn
  gz.cn yn.cn xz.cn gs.cn qh.cn nx.cn xj.cn tw.cn mo.cn com.cn net.cn sn.cn org.cn hk.vc hk.cn sale wang xyz pro xin app
  vip top cn tv hk ng la in pw sx me gg gs st us dk ec es eu fm fr gd gl gr gy hn ht im io it je jp ki lc li lu lv md mg
  mn ms mu mx my nl nu pe ph pl pm se sh so tc tf tk tl tm to tw co.uk uk vc vg wf ws yt ltd men bid fi lt games news
  work space win link store co.jp edu ren date site red kim cn.com club gp is pt one tt ai ma ee su run car fish fun tech
  icu cyou chat fit shop live life world email studio group today company media`.split(/\s+/),
);
const LABEL = /^[\p{L}\p{M}\p{N}]+(?:-+[\p{L}\p{M}\p{N}]+)*$/u;

/** Returns ".com" for "a.com". Returns undefined if the domain can't be ordered. */
function orderableEnding(line: string): string | undefined {
  const name = line.toLowerCase();
  const dot = name.indexOf('.');
  const isMatchDomain = dot > 0 && LABEL.test(name.slice(0, dot)) && ENDINGS.has(name.slice(dot + 1));
  return isMatchDomain ? name.slice(dot) : undefined;
}

/**
 * A domain ending, and how many of the typed domains have it. If `ending` is empty, `size` counts all domains that can
 * be ordered.
 */
export interface EndingGroup {
  readonly ending: string;
  readonly size: number;
}

/**
 * The domains to be ordered. The field shows one domain, the domains with one ending, or all domains. Only the domains
 * in the field are ordered. The other domains are kept in `aside`, so that the field can show them again.
 */
export class BackorderedDomains extends DomainLines {
  @state accessor isBatch: boolean;
  @state accessor ending = '';
  @state private accessor aside: readonly string[] = [];

  constructor(domains: readonly string[], orders: FormCalls) {
    super({ clearOn: orders, domains, max: 300 });
    this.isBatch = domains.length > 1;
  }

  @derived private get known(): readonly string[] {
    return uniqueLines([...this.all, ...this.aside].join('\n'));
  }

  @derived get endings(): readonly EndingGroup[] {
    const endings = this.known.flatMap((line) => orderableEnding(line) ?? []);
    return ['', ...new Set(endings)].map((ending) => ({
      ending,
      size: endings.filter((each) => !ending || each === ending).length,
    }));
  }

  show(ending: string): void {
    this.ending = ending;
    this.keepInSight((line) => !ending || orderableEnding(line) === ending);
  }

  /**
   * Switches between ordering one domain and ordering several domains. All typed domains are kept: the next switch
   * shows them again.
   */
  turn(): void {
    batch(() => {
      this.isBatch = !this.isBatch;
      this.show('');
      if (this.isBatch) return;
      const first = this.known.find(orderableEnding);
      this.keepInSight((line) => line === first);
    });
  }

  /** Replaces all domains, including the domains that the field doesn't show. */
  replace(domains: readonly string[]): void {
    batch(() => {
      [this.ending, this.aside] = ['', []];
      this.text = domains.join('\n');
    });
  }

  protected override removeDomains(domains: ReadonlySet<string>): boolean {
    const before = this.aside;
    this.aside = before.filter((line) => !domains.has(toCompareKey(line)));
    return super.removeDomains(domains) || this.aside.length < before.length;
  }

  private keepInSight(isShown: (line: string) => boolean): void {
    const { known } = this;
    batch(() => {
      this.aside = known.filter((line) => !isShown(line));
      this.text = known.filter(isShown).join('\n');
    });
  }
}
