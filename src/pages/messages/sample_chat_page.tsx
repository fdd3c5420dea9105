/*
 * Draws a fixed conversation with a text field below it. The messages come from `SAID`, and the
 * field is tied to the state in the logic.
 */
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { state } from '#/state';
import { ChatList, ChatMessage, Field, Page, Text } from '#/ui';
import { icKefuAvatar } from '#/ui/pictures';

/**
 * The first and third texts are equal, but each is wrapped in its own object. The page compares
 * the objects to put a time above the first message; with plain strings, the third would get one
 * as well.
 */
const SAID = ['您好，请问有什么可以帮助您的吗？', '快来帮我解决问题', '您好，请问有什么可以帮助您的吗？'].map(
  (text) => ({ text }),
);

export class SampleChatLogic extends PageLogic<string> {
  @state accessor text = '';
}

/** Shows an example of a chat with the customer service. The real chat is a web page. */
export default page(SampleChatLogic, function SampleChatPage({ logic }) {
  return (
    <Page
      title={t('小澜(客服)')}
      brand
      bottom={
        <Field
          kind="text"
          value={logic.text}
          onInput={(text) => (logic.text = text)}
          placeholder={t('请输入消息...')}
        />
      }
    >
      <ChatList
        of={SAID}
        row={(each) => (
          <ChatMessage picture={icKefuAvatar} about={each === SAID[0] ? '2024-09-10 09:48' : undefined}>
            <Text>{t(each.text)}</Text>
          </ChatMessage>
        )}
      />
    </Page>
  );
});
