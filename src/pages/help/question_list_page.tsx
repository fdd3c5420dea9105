import { getQuestions, type Question } from '#/api/contents';
import { t } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { List, ListHeader, ListSearchField, Page } from '#/ui';
import { QuestionRow } from './question_row';
import { ticketAdd } from './routes';

class QuestionListLogic extends PageLogic {
  readonly questions = new PagedList<Question, string>({
    load: getQuestions,
    key: ({ id }) => id,
    itemName: '常见问题',
    query: '',
  });
}

export default page(QuestionListLogic, function QuestionListPage({ logic }) {
  const { questions } = logic;
  return (
    <Page
      title={<ListSearchField kind="text" of={questions} placeholder={t('请输入您要查询的问题')} />}
      action={{ text: t('提问'), onTap: () => open(ticketAdd) }}
    >
      <ListHeader of={questions} />
      <List kind="rows" of={questions} row={(question) => <QuestionRow of={question} />} />
    </Page>
  );
});
