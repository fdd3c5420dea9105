import { getAlipayApplications, holderName } from '#/api/account/bindings';
import { t, tServer } from '#/base/i18n';
import { settings } from '#/base/settings';
import { openWebPage, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { List, Page, RecordCard, Row, showAlert, Tag } from '#/ui';

/**
 * The colours of the tag that shows the state `zt` of a submitted Alipay account. The tag has the default colour while
 * there is no result yet.
 */
const TONES: Readonly<Record<string, 'success' | 'error'>> = {
  1: 'success',
  2: 'error',
  4: 'error',
};

class AlipaySignUpListLogic extends PageLogic {
  readonly accounts = new PagedList({ load: getAlipayApplications, key: ({ id }) => id });
}

/** All Alipay accounts that the user has submitted, with the result of each. */
export default page(AlipaySignUpListLogic, function AlipaySignUpListPage({ logic }) {
  return (
    <Page title={t('支付宝签约')}>
      <List
        of={logic.accounts}
        row={(row) => {
          const { zt, zt_txt, bd, bd_txt, zjhm, lxtxt, zfbzh, sj, qysm } = row;
          const tone = TONES[zt];
          return (
            <RecordCard
              title={holderName(row)}
              state={
                zt !== '5' && (
                  <Row gap={6} wrap>
                    <Tag tone={tone}>{tServer(zt_txt)}</Tag>
                    {tone === 'success' && bd_txt && (
                      <Tag tone={bd === '1' ? 'success' : 'content'}>{tServer(bd_txt)}</Tag>
                    )}
                  </Row>
                )
              }
              facts={[
                { name: t('证件号码'), value: zjhm, wide: true },
                { name: t('证件类型'), value: tServer(lxtxt), wide: true },
                { name: t('支付宝账号'), value: zfbzh, wide: true },
                { name: t('提交时间'), value: sj, wide: true },
              ]}
              actions={[
                tone === 'error' && {
                  text: t('查看原因'),
                  onTap: () => showAlert(tServer(qysm), { title: t('失败原因') }),
                },
                !tone &&
                  zt !== '5' && { text: t('签约指引'), onTap: () => openWebPage(settings.ALIPAY_GUIDE_URL) },
              ]}
            />
          );
        }}
      />
    </Page>
  );
});
