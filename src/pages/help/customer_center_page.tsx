import { t } from '#/base/i18n';
import { byBrand } from '#/base/settings';
import { open, page } from '#/navigation';
import { Button, Card, Column, FormRow, Icon, IconGrid, Page, ResourcePart, Row, Skeleton, Text } from '#/ui';
import { icKefuAvatar, iconServiceFill, mineIconOtherFeedback, signIconPhone } from '#/ui/pictures';
import { CustomerCenterLogic } from './customer_center_logic';
import { QuestionRow } from './question_row';
import { questionList, ticketAdd } from './routes';

const HOURS = { korvan: '周一至周五 09:00 - 18:00', sorvi: '周一至周日 09:00 - 22:30' };

export default page(CustomerCenterLogic, function CustomerCenterPage({ logic }) {
  const all = () => open(questionList);
  return (
    <Page title={t('客服中心')}>
      <Card>
        <Row gap={12} padding={[8, 0]}>
          <Icon of={icKefuAvatar} size={40} />
          <Column gap={4} grow>
            <Text bold>{t('您好，客服小澜很高兴为您服务！')}</Text>
            <Text size={12} tone="subtitle">
              {t(byBrand(HOURS))}
            </Text>
          </Column>
        </Row>
      </Card>
      <Card>
        <IconGrid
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
      <Card padding={[12, 0]}>
        <Column padding={[0, 16]}>
          <FormRow label={t('常见问题')} onTap={all} />
        </Column>
        <ResourcePart of={logic.questions} height={484} skeleton={<Skeleton of="folded" count={10} />}>
          {(questions) => (
            <>
              {questions.map((question) => (
                <QuestionRow key={question.id} of={question} />
              ))}
              <Row justify="center" padding={[12, 0]}>
                <Button variant="link" onTap={all}>
                  {t('全部问题')}
                </Button>
              </Row>
            </>
          )}
        </ResourcePart>
      </Card>
    </Page>
  );
});
