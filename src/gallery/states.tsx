/*
 * Shows a tabbed view with offline pages, a list with its rows ticked under a covering job, and a
 * page that waits for its data. The tabs and the waiting page are fixed samples. In Chosen, the
 * same function runs after mounting and when the batch button is tapped, so the cover can be shown
 * again.
 */
import { useEffect, useMemo, useState } from 'preact/hooks';
import { t } from '#/base/texts';
import { Loaded, PagedList } from '#/state';
import { Button, Column, cover, DomainRow, List, LoadedView, MainTabs, Offline, Page, Text } from '#/ui';
import { tabHome, tabHomeSel, tabMessage, tabMessageSel, tabMine, tabMineSel } from '#/ui/pictures';
import { nothing } from './nothing';

export function Tabs() {
  const [chosen, setChosen] = useState(0);
  // `view` is moved into `place`, where the flags and the signal are added. The signal's
  // controller is not kept, so it cannot abort.
  const tabs = [
    {
      title: t('首页'),
      picture: tabHome,
      chosenPicture: tabHomeSel,
      view: () => <Offline onRetry={nothing} />,
    },
    {
      title: t('消息'),
      picture: tabMessage,
      chosenPicture: tabMessageSel,
      view: () => <Offline />,
      count: 120,
    },
    { title: t('我的'), picture: tabMine, chosenPicture: tabMineSel, view: () => null, gold: true },
  ].map(({ view, ...tab }) => ({
    ...tab,
    place: { closed: new AbortController().signal, hidden: false, first: true, view },
  }));
  return <MainTabs of={tabs} chosen={chosen} onChoose={setChosen} />;
}

/** What is chosen in a list, and a job that covers the page. */
export function Chosen() {
  const domains = useMemo(() => {
    const list = new PagedList({ rows: ['lanhai.example', '8848.example', 'a.example'], key: String });
    // Run inside the memo, so the toggle happens once; a second call on each render would flip the
    // ticks again.
    list.ticks.toggleAll();
    return list;
  }, []);
  const wait = async () => {
    // `cover` returns the function that removes it, so `end` must be called. The part is 32 / 50 =
    // 0.64, in line with the counts in the text.
    const end = cover(t('已处理 {count}/{total}', { count: 32, total: 50 }), () => 32 / 50);
    await new Promise((done) => setTimeout(done, 2000));
    end();
  };
  // `void` makes the effect return undefined. Returning the promise would hand the hook something
  // that is not a cleanup function.
  useEffect(() => void wait(), []);
  return (
    <Page title={t('我的域名')}>
      <List
        of={domains}
        batch={{ text: t('批量操作'), onTap: wait }}
        row={(name) => <DomainRow of={domains} row={name} domain={name} />}
      />
    </Page>
  );
}

/**
 * Created once for the module and left pending unless `nothing` settles the promise, which keeps
 * Waiting in its first state.
 */
const detail = new Loaded({ load: () => new Promise<string>(nothing) });

export const Waiting = () => (
  <Page title={t('域名详情')}>
    <LoadedView of={detail}>
      {(text) => (
        <Column>
          <Text>{text}</Text>
          <Button>{t('确定')}</Button>
        </Column>
      )}
    </LoadedView>
  </Page>
);
