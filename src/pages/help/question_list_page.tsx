import { getQuestionList, type QuestionListData } from '#/api/contents';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { PagedList, state } from '#/state';
import { List, ListHead, Page, SearchBox } from '#/ui';
import { QuestionItemWidget } from './question_row';
import { ticketAdd } from './routes';

class QuestionListLogic extends PageLogic {
  @state accessor words = '';
  readonly questions = new PagedList<QuestionListData, string>({
    load: (paging, words, manner) => getQuestionList.with(manner)(paging, words),
    key: ({ id }) => id,
    query: '',
  });

  /** It searches when the user says so; without words all are there again at once. */
  type(words: string): void {
    this.words = words;
    if (!words && this.questions.query) void this.questions.search('');
  }
}

export default page(QuestionListLogic, function QuestionListPage({ logic }) {
  const { questions, words } = logic;
  return (
    <Page
      title={
        <SearchBox
          text={words}
          hint={t('请输入您要查询的问题')}
          onInput={(text) => logic.type(text)}
          onEnter={() => questions.search(words)}
        />
      }
      action={{ text: t('提问'), onTap: () => open(ticketAdd) }}
    >
      <ListHead title={t('常见问题')} of={questions} />
      <List of={questions} row={(question) => <QuestionItemWidget of={question} />} />
    </Page>
  );
});
