import type { Question } from '#/api/contents';
import { tServer } from '#/base/i18n';
import { openWebPage } from '#/navigation';
import { htmlToText, ListRow, Text } from '#/ui';

/** A frequent question. A tap opens the answer. */
export function QuestionRow({ of: question }: { readonly of: Question }) {
  const title = tServer(htmlToText(question.bt));
  const answer = `help/${encodeURIComponent(question.id)}.htm`;
  return (
    <ListRow row={question} name={title} onTap={() => openWebPage(answer)}>
      <Text size={15}>{title}</Text>
    </ListRow>
  );
}
