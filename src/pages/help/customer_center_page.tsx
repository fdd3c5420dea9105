import { ofBrand } from '#/base/settings';
import { t } from '#/base/texts';
import { open, page } from '#/navigation';
import { Button, Card, Column, FormRow, LoadedPart, Page, Picture, PictureMenu, Row, Text } from '#/ui';
import { icKefuAvatar, iconServiceFill, mineIconOtherFeedback, signIconPhone } from '#/ui/pictures';
import { CustomerCenterLogic } from './customer_center_logic';
import { QuestionRow } from './question_row';
import { questionList, ticketAdd } from './routes';

const HOURS = { koRvan: '周一至周五 09:00 - 18:00', soRvi: '周一至周日 09:00 - 22:30' };

export default page(CustomerCenterLogic, function CustomerCenterPage({ logic }) {
  const all = () => open(questionList);
  return (
    <Page title={t('客服中心')}>
      <Card>
        <Row gap={12} pad={[8, 0]}>
          <Picture of={icKefuAvatar} size={40} />
          <Column gap={4} grow>
            <Text bold>{t('您好，客服小澜很高兴为您服务！')}</Text>
            <Text size={12} tone="subtitle">
              {t(ofBrand(HOURS))}
            </Text>
          </Column>
        </Row>
      </Card>
      <Card>
        <PictureMenu
          columns={3}
          of={[
            {
              text: t('咨询电话'),
              picture: signIconPhone,
              onTap: () => logic.showPhoneDialog(),
            },
            { text: t('在线客服'), picture: iconServiceFill, onTap: () => logic.showService() },
            { text: t('有问必答'), picture: mineIconOtherFeedback, onTap: () => open(ticketAdd) },
          ]}
        />
      </Card>
      <Card pad={[12, 0]}>
        <Column pad={[0, 16]}>
          <FormRow name={t('常见问题')} onTap={all} />
        </Column>
        <LoadedPart of={logic.questions}>
          {(questions) => (
            <>
              {questions.map((question) => (
                <QuestionRow key={question.id} of={question} />
              ))}
              <Row at="center" pad={[12, 0]}>
                <Button look="link" onTap={all}>
                  {t('全部问题')}
                </Button>
              </Row>
            </>
          )}
        </LoadedPart>
      </Card>
    </Page>
  );
});
