/*
 * Lays out the form for ordering domains and leaves the state and the decisions to
 * `BackorderDomainsLogic`. The channel field sits inside a `ResourcePart`, since it depends on
 * channels that have to be loaded. The chosen channel can change without a tap on that field,
 * because the logic also applies the channel that the domain check suggests.
 */
import { t } from '#/base/i18n';
import { open, page } from '#/navigation';
import {
  Amount,
  Card,
  Collapse,
  ConsentCheckbox,
  FlowPicture,
  FormPage,
  FormRow,
  ResourcePart,
  Row,
  Text,
} from '#/ui';
import { bgDomainOrderFlow } from '#/ui/pictures';
import { showNotes } from '#/views/notes';
import { BackorderDomainsLogic } from './backorder_domains_logic';
import { BackorderedDomainsCard } from './backordered_domains_card';
import { channelName } from './channel_offer';
import { myBackorders } from './routes';

/**
 * Orders one or several domains that will soon be deleted. For a single domain, the page shows whether it can be
 * ordered.
 */
export default page(BackorderDomainsLogic, function BackorderDomainsPage({ logic }) {
  return (
    <FormPage
      title={t('域名预订')}
      action={{ text: t('查看'), onTap: () => open(myBackorders, 0) }}
      consent={<ConsentCheckbox of={logic.consent} />}
      submit={{ text: t('提交预订'), onTap: () => logic.submit() }}
    >
      <BackorderedDomainsCard logic={logic} />
      <Card>
        <ResourcePart of={logic.channels} height={50}>
          {() => <ChannelField logic={logic} />}
        </ResourcePart>
      </Card>
      <Collapse title={t('预订流程')}>
        <FlowPicture of={bgDomainOrderFlow} label={t('预订流程')} />
      </Collapse>
      <Card>
        <FormRow
          label={t('注意事项')}
          onTap={() => showNotes({ bt: t('注意事项'), sm: NOTES.map((note) => t(note)).join('') })}
        />
      </Card>
    </FormPage>
  );
});

/**
 * Shows the chosen channel with its price `qian` and deposit `qian1`, or a hint if none is chosen.
 * The deposit is the channel's own, so it can differ from the confirmation dialog, which quotes 0
 * if the check has returned `mianfei` 1.
 */
function ChannelField({ logic }: { readonly logic: BackorderDomainsLogic }) {
  const { chosen } = logic.channels;
  return (
    <FormRow
      label={t('预订通道')}
      onTap={() => logic.chooseChannel()}
      below={
        chosen && (
          <Row gap={16}>
            <Text size={13} tone="subtitle">
              {t('抢注价：')}
              <Amount value={chosen.qian} size={14} tone="error" />
            </Text>
            <Text size={13} tone="subtitle">
              {t('保证金：')}
              <Amount value={chosen.qian1} size={14} tone="error" />
            </Text>
          </Row>
        )
      }
    >
      {chosen ? channelName(chosen) : <Text tone="hint">{t('请选择预订通道')}</Text>}
    </FormRow>
  );
}

/**
 * The texts are translated one by one and joined without a separator, so the line breaks must be
 * part of the texts. The first text has none at its end, because the second continues its point 3.
 */
const NOTES = [
  '1. 一旦预订无法取消，请考虑清楚再预订。<br>2. 本站不承担由抢注域名所引起的一切经济及法律责任。<br>3. 域名预订截至时间：域名删除当日24时',
  '<font color="#0000ff">[请尽可能在22:30前预订，否则无法100%保证在外部平台提交成功，大大影响成功率]</font><br>',
  '<font color="#ff0000">4.域名一旦得标，请必须在3天内补足余款，否则本站有权封锁您的账户以及拍卖您的域名。</font><br>',
  '5. 如抢注成功的域名，如被国际法院仲裁，或者因做侵权网站被最高注册局删除，本站不负责，但提供申诉帮助。<br>6.抢注的域名都是过期删除的域名，所以我们无法确定域名是否被第三方软件拦截或者被国家防火墙拦截，预订前务必自行判断，如由于第三方拦截导致的问题，本站不承担任何经济以及法律责任！<br>7.抢注的域名不得用于制作钓鱼诈骗色情等非法网站，发现一律封锁域名，封锁账户，费用不退，并且将违法账户信息上报公安部门，后果自负，谢谢合作！',
];
