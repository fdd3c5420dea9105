import type { Question } from '#/api/contents';
import { hkString } from '#/base/texts';
import { toWeb } from '#/navigation';
import { ListRow, Text, textOf } from '#/ui';

/** A question that many ask; a tap opens its answer. */
export function QuestionRow({ of: question }: { readonly of: Question }) {
  const title = hkString(textOf(question.bt));
  const answer = `help/${encodeURIComponent(question.id)}.htm`;
  return (
    <ListRow row={question} name={title} onTap={() => toWeb(answer)}>
      <Text size={15}>{title}</Text>
    </ListRow>
  );
}
