import { parseDate, timeAgo } from '#/base/dates';
import { Badge } from '../basic/badge';
import { Icon } from '../basic/icon';
import { Image, type ImageSource } from '../basic/image';
import { Text } from '../text/text';
import css from './conversation_row.module.css';
import { ListRow } from './list_row';

interface ConversationRowProps {
  readonly name: string;
  /** An icon for the other person. It is shown if `src` is missing, is still loading or can't be loaded. */
  readonly picture: string;
  readonly src?: ImageSource;
  readonly last: string;
  /** The time of the last message, as the server writes it. */
  readonly at: string;
  readonly unread: number;
  readonly onTap: () => unknown;
}

/** A conversation in a list, with its last message. */
export const ConversationRow = ({ name, picture, src, last, at, unread, onTap }: ConversationRowProps) => {
  const date = parseDate(at);
  const own = <Icon of={picture} size={46} color="var(--primary)" />;
  return (
    <ListRow row={name} name={name} onTap={onTap}>
      <div class={css.conversation}>
        <div class={css.picture}>
          {src ? <Image src={src} size={46} round placeholder={own} fallback={own} /> : own}
          <Badge of={unread} />
        </div>
        <div class={css.said}>
          <Text size={16} ellipsis>
            {name}
          </Text>
          <Text tone="content" ellipsis>
            {last}
          </Text>
        </div>
        {at && (
          <Text size={12} tone="content" font="figures">
            {date ? timeAgo(date) : at}
          </Text>
        )}
      </div>
    </ListRow>
  );
};
