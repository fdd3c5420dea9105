import { getAccountSettings } from '#/api/account/account';
import { getCertifiedPhone } from '#/api/certification/certification';
import { submitNationalIdentity } from '#/api/security/factors';
import { t } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { page, PageLogic } from '#/navigation';
import { getNationalAuthResult } from '#/services/national_identity';
import { action, reloadIfUnknown, Resource } from '#/state';
import { Card, Column, FormRow, Icon, ResourcePart, Row, showAnswer, Tag, Text } from '#/ui';
import { icNameVerify, icNationalVerify, icPhoneVerify } from '#/ui/pictures';
import { certificationAdd, certificationList, certificationPhone } from './routes';

export class CertificationCenterLogic extends PageLogic {
  readonly phone = new Resource({ load: getCertifiedPhone });
  readonly account = new Resource({ load: getAccountSettings });

  /**
   * Whether the user can certify with the national identity app. Only in Korvan, and only while the server allows it.
   */
  get offersNation(): boolean {
    return currentBrand() === 'korvan' && this.account.value?.gjrz_iskq === 1;
  }

  async openPhone(): Promise<void> {
    await this.open(certificationPhone);
    await this.phone.refresh();
  }

  async openRealName(): Promise<void> {
    const { rz } = await this.account.getOrLoad();
    await (rz === 1 ? this.open(certificationList) : this.open(certificationAdd, {}));
    await this.account.refresh();
  }

  @action async openNationalIdentity(): Promise<void> {
    if (this.account.value?.gjisrz === 1) return;
    const proof = await getNationalAuthResult({ showsError: true });
    if (!proof) return;
    showAnswer(
      await reloadIfUnknown(this.whileOpen(submitNationalIdentity)(proof), () => this.account.refresh()),
    );
    this.account.patch({ gjisrz: 1 });
  }
}

/** The tab of the security centre with the certifications of the user: phone, real name and national identity. */
export default page(CertificationCenterLogic, function CertificationCenterPage({ logic }) {
  const { phone, account } = logic;
  return (
    <>
      <Identity
        picture={icPhoneVerify}
        name={t('手机认证')}
        text={t('快速解决您的问题')}
        of={phone}
        state={({ rz }) => rz}
        onTap={() => logic.openPhone()}
      />
      <Identity
        picture={icNameVerify}
        name={t('实名认证')}
        text={t('实名安全认证')}
        of={account}
        state={({ rz }) => rz}
        onTap={() => logic.openRealName()}
      />
      {logic.offersNation && (
        <Identity
          picture={icNationalVerify}
          name={t('国家网络身份认证')}
          text={t('数字身份')}
          of={account}
          state={({ gjisrz }) => gjisrz}
          onTap={() => logic.openNationalIdentity()}
        />
      )}
    </>
  );
});

interface IdentityProps<Value> {
  readonly picture: string;
  readonly name: string;
  readonly text: string;
  readonly of: Resource<Value>;
  /** Returns 1 if the user is certified, 0 if not. */
  readonly state: (value: Value) => number;
  readonly onTap: () => unknown;
}

const Identity = <Value,>({ picture, name, text, of, state, onTap }: IdentityProps<Value>) => (
  <Card>
    <FormRow
      label={
        <Row gap={12}>
          <Icon of={picture} size={48} />
          <Column gap={2}>
            <Text size={15}>{name}</Text>
            <Text size={12} tone="content">
              {text}
            </Text>
          </Column>
        </Row>
      }
      onTap={onTap}
    >
      <ResourcePart of={of}>
        {(value) => (
          <>
            {state(value) === 1 && <Tag tone="success">{t('已认证')}</Tag>}
            {state(value) === 0 && <Text tone="link">{t('未认证')}</Text>}
          </>
        )}
      </ResourcePart>
    </FormRow>
  </Card>
);
