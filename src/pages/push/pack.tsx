import { getPushedDomains } from '#/api/push/push';
import { t } from '#/base/i18n';
import { myDomainsChanged } from '#/base/topics';
import { type PageScope, whileOpen } from '#/navigation';
import { action } from '#/state';
import { Column, copyToClipboard, DomainName, FormSheet, showSheet } from '#/ui';

export const PUSH_STATES = { 未接受: '0', 已接受: '1', 请求已取消: '2', 已拒绝: '3', 请求过期: '4' };

/** The color of the state, by `zt`. */
export const PUSH_TONES: Readonly<Record<number, 'link' | 'success'>> = { 0: 'link', 1: 'success' };

/** Returns the domains of a push as a list. The server sends them as one text. */
export const namesIn = (ymlb: string): readonly string[] => ymlb.split(/[\s,，;；]+/).filter(Boolean);

/**
 * Returns a `refresh` for operations that change both a push and the user's domains. It reloads `pushes` and all lists
 * of the user's domains.
 */
export const domainsAnd = (pushes: { refreshIfIdle(): Promise<void> }) => ({
  refresh: () => {
    myDomainsChanged.publish();
    return pushes.refreshIfIdle();
  },
});

/** Shows the domains of a push in a sheet. The domains of each push are loaded only once. */
export class Packs {
  private readonly known = new Map<number, readonly string[]>();

  constructor(readonly page: PageScope) {}

  @action async show(id: number): Promise<void> {
    const domains =
      this.known.get(id) ??
      (await whileOpen(this.page, getPushedDomains.with({ loading: '' }))(id))?.ymlb ??
      [];
    if (domains.length === 0) return;
    this.known.set(id, domains);
    await whileOpen(this.page, showSheet)(t('打包域名{count}个', { count: domains.length }), () => (
      <PackDomains domains={domains} />
    ));
  }
}

function PackDomains({ domains }: { readonly domains: readonly string[] }) {
  const copyAll = () => copyToClipboard(domains.join('\n'));
  return (
    <FormSheet submit={{ text: t('一键复制'), onTap: copyAll }}>
      <Column gap={6} padding={[0, 16]}>
        {domains.map((domain) => (
          <DomainName key={domain} name={domain} size={14} />
        ))}
      </Column>
    </FormSheet>
  );
}
