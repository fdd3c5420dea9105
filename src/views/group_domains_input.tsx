import { useContext } from 'preact/hooks';
import { getGroupChoices } from '#/api/options';
import { getGroupDomains } from '#/api/portfolio/groups';
import { Cancelled, Failure } from '#/base/failure';
import { t } from '#/base/i18n';
import { open, PageContext, type PageScope, whileOpen } from '#/navigation';
import { groupManage } from '#/pages/portfolio/routes';
import type { DomainLines } from '#/state';
import { DomainLinesInput, showActionSheet, showConfirm, toast } from '#/ui';

/** A field for domains, one on each line. The user can import the domains of one of their groups. */
export function GroupDomainsInput(props: Parameters<typeof DomainLinesInput>[0]) {
  const page = useContext(PageContext);
  return <DomainLinesInput {...props} onImport={() => importInto(page, props.of)} />;
}

async function importInto(page: PageScope, domains: DomainLines): Promise<void> {
  const loadGroups = () =>
    orSay(
      t('分组加载失败，请稍后重试！'),
      whileOpen(page, getGroupChoices.with({ quiet: true, loading: '' }))(),
    );
  let groups = await loadGroups();
  if (groups.length === 0) {
    if (!(await whileOpen(page, showConfirm)(t('暂无分组，请先前往分组管理添加分组'), { ok: t('立即前往') })))
      return;
    await whileOpen(page, open)(groupManage);
    groups = await loadGroups();
    if (groups.length === 0) return;
  }
  const id = await whileOpen(page, showActionSheet)(groups);
  const group = groups.find(({ value }) => value === id);
  if (!group) return;
  const count = await orSay(
    t('分组域名加载失败，请稍后重试！'),
    domains.importGroup(
      { id: group.value, name: group.label },
      whileOpen(page, getGroupDomains.with({ quiet: true })),
    ),
  );
  const kept = domains.count;
  toast(t('已导入{count}个域名！', { count }) + (kept < count ? t('只保留前{max}行', { max: kept }) : ''));
}

/** Waits for a job. If the job fails, shows `words` as a toast and throws the error again. */
async function orSay<Result>(words: string, job: Promise<Result>): Promise<Result> {
  try {
    return await job;
  } catch (error) {
    if (error instanceof Failure && !(error instanceof Cancelled)) toast(words);
    throw error;
  }
}
