import { t, tServer } from '#/base/i18n';
import type { Resource } from '#/state';
import { Heading, NoData, RecordCard, ResourceView, Row, Text, type Tone } from '#/ui';

/** The color of each operation. The keys are the server's words. */
const TONES: Readonly<Record<string, Tone>> = {
  添加: 'link',
  修改: 'link',
  删除: 'error',
  清空: 'error',
  暂停: 'warning',
  开启: 'success',
  启用: 'success',
};

interface Change {
  readonly at: string;
  readonly action: string;
  readonly about: string;
}

interface ChangeLogProps<Own> {
  readonly title: string;
  readonly of: Resource<readonly Own[]>;
  readonly change: (own: Own) => Change;
}

/** Lists the changes to a domain's records or name servers, in the server's order. */
export const ChangeLog = <Own,>({ title, of: changes, change }: ChangeLogProps<Own>) => (
  <ResourceView of={changes}>
    {(all) => (
      <>
        <Row padding={[12, 16]}>
          <Heading>{title}</Heading>
        </Row>
        {all.length === 0 && <NoData />}
        {all.map(change).map(({ at, action, about }, place) => (
          <RecordCard
            key={place}
            title={at}
            facts={[
              {
                name: t('操作'),
                value: <Text tone={TONES[action] ?? 'title'}>{tServer(action)}</Text>,
                wide: true,
              },
              { name: t('操作说明'), value: tServer(about), wide: true },
            ]}
          />
        ))}
      </>
    )}
  </ResourceView>
);
