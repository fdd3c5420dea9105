import type { ComponentChildren } from 'preact';
import { t } from '#/base/texts';
import { Card, FieldRow, FormRow, LoadedView, SampleTiles, Tip } from '#/ui';
import { AttachedSample } from '#/views/attachments';
import type { CertificationUpdateForm } from './certification_update_form';
import type { CertificationUpdateSection } from './certification_update_rules';
import { HolderNameRow } from './holder_name_row';

interface Of {
  readonly logic: CertificationUpdateForm;
}

/** The cards of an update, once what is certified now is known. */
export const CertificationUpdateCards = ({ logic }: Of) => (
  <LoadedView of={logic.info} still>
    {() => (
      <>
        {logic.sections.map((section) => {
          const Section = SECTIONS[section];
          return <Section key={section} logic={logic} section={section} />;
        })}
      </>
    )}
  </LoadedView>
);

type SectionView = (props: Of & { readonly section: CertificationUpdateSection }) => ComponentChildren;

const SECTIONS: Readonly<Record<CertificationUpdateSection, SectionView>> = {
  certificationType: ({ logic }) => (
    <Card>
      <FormRow name={t('认证类型')}>{logic.typeName}</FormRow>
    </Card>
  ),
  currentInfo: CurrentInfo,
  tip: ({ logic }) => <Tip stays>{logic.tip}</Tip>,
  reason: ({ logic }) => (
    <Card>
      <FieldRow of={logic} by="sm" name={t('变更原因')} hint={t('请输入变更原因')} />
    </Card>
  ),
  licenseUpload: PapersCard,
  idCardUploads: PapersCard,
  documentUpload: PapersCard,
  companyFields: ({ logic }) => (
    <Card>
      <FieldRow of={logic} by="gsmc" name={t('公司名称')} hint={t('请输入公司名称')} />
      <FieldRow of={logic} by="gshm" name={t('执照号码')} hint={t('请输入营业执照号码')} disabled />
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
        by="sfzhm"
        name={t('证件号码')}
        hint={t('请输入证件号码')}
        disabled={logic.isNumberFixed}
        masked
      />
    </Card>
  ),
};

function CurrentInfo({ logic }: Of) {
  const { isCompany, numberName, info } = logic;
  const { name, gsmc, gshm, sfzhm } = info.value!;
  return (
    <Card>
      <FormRow name={t(isCompany ? '公司名称' : '姓名')}>{isCompany ? gsmc : name}</FormRow>
      <FormRow name={isCompany ? t('执照号码') : numberName}>{isCompany ? gshm : sfzhm}</FormRow>
    </Card>
  );
}

function PapersCard({ logic, section }: Parameters<SectionView>[0]) {
  const { title, of } = logic.papers(section);
  const faults = of.map(({ by }) => logic.rules.wrong(by));
  return (
    <Card>
      <FormRow
        name={title}
        wrong={faults.find(Boolean)}
        below={
          <SampleTiles>
            {of.map(({ by, picture, ...tile }, at) => (
              <AttachedSample key={by} of={picture} {...tile} wrong={!!faults[at]} />
            ))}
          </SampleTiles>
        }
      />
    </Card>
  );
}
