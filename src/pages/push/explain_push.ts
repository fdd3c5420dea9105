import { t, tLines } from '#/base/i18n';
import { byBrand } from '#/base/settings';
import { showNotes } from '#/views/notes';

const NOTES = [
  '1. 此操作可以将一个账户的域名转移到另外一个账户，可以带价PUSH。',
  '2. 站内PUSH域名，不会改变域名的WHOIS信息,如需修改请PUSH完毕后手动修改。',
  '3. 发送PUSH请求后，如果对方接收成功域名就不再属于您所有，请认真核对对方的账户ID。',
  '4. 发送PUSH请求后，对方必须在7天内接收，否则系统自动取消请求。',
  '5. 域名PUSH接收后，为了保证域名安全，域名可能一个星期内无法操作转出。',
  '6. 接收PUSH域名的账户需要添加实名模板，方可接收。',
];

export const explainPush = (): Promise<void> => {
  const more = byBrand({ korvan: ['7. 域名PUSH前，请及时检查变更域名ICP备案信息。'], sorvi: [] });
  return showNotes({ bt: t('域名PUSH说明'), sm: tLines([...NOTES, ...more]) });
};
