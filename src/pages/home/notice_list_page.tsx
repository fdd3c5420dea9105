/*
 * Lists the notices from the server and opens the web page of the one that the user taps. The
 * logic owns the paged list, and dz identifies a notice both as the list key and in its link.
 */
import { getNotices } from '#/api/home';
import { t, tServer } from '#/base/i18n';
import { newsLink } from '#/base/web_links';
import { openWebPage, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { Column, htmlToText, List, ListRow, Page, Text } from '#/ui';

class NoticeListLogic extends PageLogic {
  readonly notices = new PagedList({ load: getNotices, key: ({ dz }) => dz });
}

export default page(NoticeListLogic, function NoticeListPage({ logic }) {
  return (
    <Page title={t('公告')}>
      <List
        kind="rows"
        of={logic.notices}
        row={(notice) => {
          // Converts the HTML to text before the translation, so tServer gets no markup. The row
          // uses the result as its name and as its visible title.
          const title = tServer(htmlToText(notice.bt));
          return (
            <ListRow row={notice} name={title} onTap={() => openWebPage(newsLink(notice.dz))}>
              <Column gap={6}>
                <Text size={15} ellipsis>
                  {title}
                </Text>
                <Text size={12} tone="content" font="figures">
                  {notice.sj}
                </Text>
              </Column>
            </ListRow>
          );
        }}
      />
    </Page>
  );
});
