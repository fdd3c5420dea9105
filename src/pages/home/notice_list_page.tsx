import { getNotices } from '#/api/home';
import { hkString, t } from '#/base/texts';
import { newsLink } from '#/base/web_links';
import { page, PageLogic, toWeb } from '#/navigation';
import { PagedList } from '#/state';
import { Column, List, ListRow, Page, Text, textOf } from '#/ui';

class NoticeListLogic extends PageLogic {
  readonly notices = new PagedList({ load: getNotices, key: ({ dz }) => dz });
}

export default page(NoticeListLogic, function NoticeListPage({ logic }) {
  return (
    <Page title={t('公告')}>
      <List
        of={logic.notices}
        row={(notice) => {
          const title = hkString(textOf(notice.bt));
          return (
            <ListRow row={notice} name={title} onTap={() => toWeb(newsLink(notice.dz))}>
              <Column gap={6}>
                <Text size={15} short>
                  {title}
                </Text>
                <Text size={12} tone="content" face="figures">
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
