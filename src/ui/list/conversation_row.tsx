import { dateForDateStr, timeMessage } from '#/base/dates';
import { Count } from '../basic/count';
import { Image, type ImageSource } from '../basic/image';
import { Picture } from '../basic/picture';
import { Text } from '../text/text';
import css from './conversation_row.module.css';
import { ListRow } from './list_row';

interface ConversationRowProps {
  readonly name: string;
  /** Of the other side, or an address of one. */
  readonly picture: string;
  readonly src?: ImageSource;
  readonly last: string;
  /** When that was said, as the server writes it. */
  readonly at: string;
  readonly unread: number;
  readonly onTap: () => unknown;
}

/** A conversation in a list of them, with what was said last. */
export const ConversationRow = ({ name, picture, src, last, at, unread, onTap }: ConversationRowProps) => {
  const date = dateForDateStr(at);
  const own = <Picture of={picture} size={46} color="var(--primary)" />;
  return (
    <ListRow row={name} name={name} onTap={onTap}>
      <div class={css.conversation}>
        <div class={css.picture}>
          {src ? <Image src={src} size={46} round before={own} failed={own} /> : own}
          <Count of={unread} />
        </div>
        <div class={css.said}>
          <Text size={16} short>
            {name}
          </Text>
          <Text tone="content" short>
            {last}
          </Text>
        </div>
        {at && (
          <Text size={12} tone="content" face="figures">
            {date ? timeMessage(date) : at}
          </Text>
        )}
      </div>
    </ListRow>
  );
};
