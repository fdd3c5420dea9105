import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { Card, FieldRow, FormPage, FormRow, ResourceView, SampleTiles, Tip } from '#/ui';
import { AttachedSample } from '#/views/attachments';
import type { CertificationUpdateForm } from './certification_update_form';
import type { CertificationUpdateSection } from './certification_update_rules';
import { HolderNameRow } from './holder_name_row';

interface LogicProps {
  readonly logic: CertificationUpdateForm;
}

/** The view of both update forms. The cards appear when the certified data has loaded. */
export const CertificationUpdateView = ({ logic, title }: LogicProps & { readonly title: string }) => (
  <FormPage
    title={title}
    action={{ text: t('说明'), onTap: () => logic.showNotice() }}
    submit={{ text: t('提交'), onTap: () => logic.submit(), disabled: !logic.info.value }}
  >
    <ResourceView of={logic.info} noPull>
      {() => (
        <>
          {logic.sections.map((section) => {
            const Section = SECTIONS[section];
            return <Section key={section} logic={logic} section={section} />;
          })}
        </>
      )}
    </ResourceView>
  </FormPage>
);

type SectionView = (
  props: LogicProps & { readonly section: CertificationUpdateSection },
) => ComponentChildren;

const SECTIONS: Readonly<Record<CertificationUpdateSection, SectionView>> = {
  certificationType: ({ logic }) => (
    <Card>
      <FormRow label={t('认证类型')}>{logic.typeName}</FormRow>
    </Card>
  ),
  currentInfo: CurrentInfo,
  tip: ({ logic }) => <Tip persistent>{logic.tip}</Tip>,
  reason: ({ logic }) => (
    <Card>
      <FieldRow of={logic} field="sm" kind="text" label={t('变更原因')} />
    </Card>
  ),
  licenseUpload: PapersCard,
  idCardUploads: PapersCard,
  documentUpload: PapersCard,
  companyFields: ({ logic }) => (
    <Card>
      <FieldRow of={logic} field="gsmc" kind="text" label={t('公司名称')} />
      <FieldRow
        of={logic}
        field="gshm"
        kind="code"
        label={t('执照号码')}
        placeholder={t('请输入营业执照号码')}
        disabled
      />
    </Card>
  ),
  nameFields: ({ logic }) => (
    <Card>
      <HolderNameRow of={logic} />
    </Card>
  ),
  certNoField: ({ logic }) => (
    <Card>
      <FieldRow
        of={logic}
        field="sfzhm"
        kind="code"
        label={t('证件号码')}
        disabled={logic.isNumberFixed}
        masked
      />
    </Card>
  ),
};

function CurrentInfo({ logic }: LogicProps) {
  const { isCompany, numberName, info } = logic;
  const { name, gsmc, gshm, sfzhm } = info.value!;
  return (
    <Card>
      <FormRow label={t(isCompany ? '公司名称' : '姓名')}>{isCompany ? gsmc : name}</FormRow>
      <FormRow label={isCompany ? t('执照号码') : numberName}>{isCompany ? gshm : sfzhm}</FormRow>
    </Card>
  );
}

function PapersCard({ logic, section }: Parameters<SectionView>[0]) {
  const { title, of } = logic.papers(section);
  const faults = of.map(({ by }) => logic.rules.error(by));
  return (
    <Card>
      <FormRow
        label={title}
        error={faults.find(Boolean)}
        below={
          <SampleTiles>
            {of.map(({ by, picture, ...tile }, at) => (
              <AttachedSample key={by} of={picture} {...tile} error={!!faults[at]} />
            ))}
          </SampleTiles>
        }
      />
    </Card>
  );
}
