import { getQuestions, type Question } from '#/api/contents';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { List, ListHead, ListWords, Page } from '#/ui';
import { QuestionRow } from './question_row';
import { ticketAdd } from './routes';

class QuestionListLogic extends PageLogic {
  readonly questions = new PagedList<Question, string>({
    load: getQuestions,
    key: ({ id }) => id,
    unit: '常见问题',
    query: '',
  });
}

export default page(QuestionListLogic, function QuestionListPage({ logic }) {
  const { questions } = logic;
  return (
    <Page
      title={<ListWords of={questions} hint={t('请输入您要查询的问题')} />}
      action={{ text: t('提问'), onTap: () => open(ticketAdd) }}
    >
      <ListHead of={questions} />
      <List of={questions} row={(question) => <QuestionRow of={question} />} />
    </Page>
  );
});
