import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { open, page } from '#/navigation';
import {
  bindField,
  Card,
  ConsentCheckbox,
  Field,
  FieldRow,
  FormPage,
  FormRow,
  ImgCaptcha,
  Link,
  Row,
  Text,
  Tip,
  useAutoLoad,
} from '#/ui';
import { PlaceAbroadRows } from '#/views/place_abroad';
import { certificationAdd } from '../certification/routes';
import { RegistrantTemplateAddLogic } from './registrant_template_add_logic';

interface LogicProps {
  readonly logic: RegistrantTemplateAddLogic;
}

export default page(RegistrantTemplateAddLogic, function RegistrantTemplateAddPage({ logic }) {
  useAutoLoad(logic.known);
  const { gr, qy, emails, rules, abroad } = logic;
  const certify = (type: string) => open(certificationAdd, { type });
  return (
    <FormPage
      title={t('新增模板')}
      consent={<ConsentCheckbox of={logic.consent} />}
      submit={{ text: t('添加'), onTap: () => logic.submit() }}
    >
      <Tip>{t('请务必填写真实的信息，如因信息不真实而造成域名被停止解析甚至被删除，责任自负！')}</Tip>
      <Card>
        <FormRow label={t('模板类型')}>{t('域名通用模板')}</FormRow>
        <FieldRow
          of={logic}
          field="mbmc"
          kind="text"
          label={t('模板名称')}
          placeholder={t('请输入模板名称，3-50位的字符')}
          maxLength={50}
        />
        <Chosen
          name={t('公司名称')}
          link={<Link onTap={() => certify('company')}>{t('企业认证')}</Link>}
          value={qy?.name}
          hint={t('请选择（如果没有可以不填）')}
          onTap={() => logic.choose('qy')}
        />
      </Card>
      <Card>
        <Chosen
          name={t('选择联系人')}
          link={<Link onTap={() => certify('personal')}>{t('身份认证')}</Link>}
          value={gr?.name}
          hint={t('请选择')}
          onTap={() => logic.choose('gr')}
          wrong={rules.error('gr')}
        />
      </Card>
      <Card>
        <Chosen
          name={t('联系邮箱')}
          link={<Link onTap={() => emails.add()}>{t('新增邮箱')}</Link>}
          value={emails.chosen}
          hint={t('请选择邮箱')}
          onTap={() => emails.choose()}
          wrong={rules.error('email')}
        />
        {abroad ? <PlaceAbroadRows of={abroad} error={rules.error('place')} /> : <Home logic={logic} />}
        <FieldRow
          of={logic}
          field="dizhi"
          kind="text"
          label={t('详细地址')}
          lines={2}
          help={t(
            '1. 请详细到门牌号，不用再带入省、市、区县。\n2. 格式如：xxx镇,xxx路,xxx号 [请务必使用逗号“,”分隔开]',
          )}
        />
        {abroad && (
          <FieldRow
            of={logic}
            field="youbian"
            kind="code"
            label={t('邮政编码')}
            help={t('请输入有效邮政编码，空格请用-代替')}
          />
        )}
      </Card>
      <Phone logic={logic} />
      <Card>
        <FormRow
          label={t('验证码')}
          error={rules.error('re_yzm')}
          below={
            <Row gap={8}>
              <Field
                {...bindField(logic, 're_yzm')}
                kind="code"
                maxLength={6}
                placeholder={t('请输入图片验证码')}
                ariaLabel={t('验证码')}
              />
              <ImgCaptcha of={logic.picture} />
            </Row>
          }
        />
      </Card>
    </FormPage>
  );
});

interface ChosenProps {
  readonly name: string;
  /** A link to the page or dialog that adds another choice. */
  readonly link: ComponentChildren;
  readonly value: string | undefined;
  readonly hint: string;
  readonly onTap: () => unknown;
  readonly wrong?: string;
}

/** A row with the name of the field and a link. Below it, another row shows the selected value. */
const Chosen = ({ name, link, value, hint, onTap, wrong }: ChosenProps) => (
  <>
    <FormRow label={name}>{link}</FormRow>
    <FormRow onTap={onTap} error={wrong}>
      {value || <Text tone="hint">{hint}</Text>}
    </FormRow>
  </>
);

function Home({ logic }: LogicProps) {
  const { province, city, district } = logic.home ?? {};
  return (
    <FormRow label={t('选择所在地区')} onTap={() => logic.choosePlace()} error={logic.rules.error('place')}>
      {province && t([province.province, city?.city, district?.area].filter(Boolean).join(' '))}
    </FormRow>
  );
}

function Phone({ logic }: LogicProps) {
  const { abroad, rules } = logic;
  const country = abroad?.country;
  const number = (
    <Field
      {...bindField(logic, 'dianhua3')}
      kind="phone"
      area={abroad && (country?.p ? `+${country.p}` : '')}
      placeholder={t('请输入电话')}
      ariaLabel={t('联系电话')}
      before={abroad && (country ? country.p && `+${country.p}` : t('区号'))}
    />
  );
  return (
    <Card>
      <FormRow
        label={t('联系电话')}
        error={rules.error('dianhua2') ?? rules.error('dianhua3')}
        below={
          abroad ? (
            number
          ) : (
            <Row gap={8}>
              <Field
                {...bindField(logic, 'dianhua2')}
                kind="phone"
                maxLength={6}
                placeholder={t('请输入区号')}
                ariaLabel={t('区号')}
                before="+86"
              />
              {number}
            </Row>
          )
        }
        help={
          abroad
            ? undefined
            : t('固定电话格式 如:+86.010-12345678\n手机号码格式 如: +86.138-00000000 [请把手机号码分开填写]')
        }
      />
    </Card>
  );
}
