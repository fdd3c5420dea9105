import { useState } from 'preact/hooks';
import type { FrozenAmountChoices, FundsFilter, FundsList, MovementChoices } from '#/api/funds/history';
import { formatDate, parseDate } from '#/base/dates';
import { t, tServer } from '#/base/i18n';
import type { Resource } from '#/state';
import {
  askDate,
  Button,
  Chip,
  Chips,
  Column,
  DialogFrame,
  Field,
  Footer,
  PickerField,
  Row,
  showModal,
  Text,
  useAutoLoad,
} from '#/ui';

export const NO_FILTER: FundsFilter = {
  keyword: '',
  startDate: '',
  endDate: '',
  typeOption: '',
  project: '',
};

interface HistoryQuestion {
  readonly list: FundsList;
  readonly value: FundsFilter;
  /** The filter choices for the movements. `frozenKinds` are those for the frozen amounts. */
  readonly kinds: Resource<MovementChoices>;
  readonly frozenKinds: Resource<FrozenAmountChoices>;
}

/** Asks how to filter one of the lists. Resolves to undefined if the user closes the sheet. */
export const askHistoryFilter = (question: HistoryQuestion): Promise<FundsFilter | undefined> =>
  showModal<FundsFilter>('sheet', (close) => <FundsFilterDrawer {...question} onClose={close} />, {
    label: t('筛选'),
  });

interface DrawerProps extends HistoryQuestion {
  readonly onClose: (filter?: FundsFilter) => void;
}

function FundsFilterDrawer({ list, value, kinds, frozenKinds, onClose }: DrawerProps) {
  const [filter, setFilter] = useState(value);
  const isDetail = list === 'detail';
  const isFrozen = list === 'freeze';
  const config = isFrozen ? frozenKinds : kinds;
  useAutoLoad(isDetail || isFrozen ? config : undefined);
  const change = (part: Partial<FundsFilter>) => setFilter({ ...filter, ...part });
  const projects = (isFrozen ? frozenKinds.value?.lx : kinds.value?.zu) ?? [];

  const day = (side: 'startDate' | 'endDate', hint: string) => {
    const pick = async () => {
      const chosen = filter[side];
      const date = await askDate({ value: chosen ? parseDate(`${chosen} 00:00:00`) : undefined });
      if (date) change({ [side]: formatDate(date) });
    };
    return <PickerField value={filter[side]} placeholder={hint} onTap={pick} arrow />;
  };
  /** A tap on the selected chip deselects it. */
  const chips = (
    by: 'typeOption' | 'project',
    choices: readonly { readonly value: string; readonly label: string }[],
  ) => (
    <Chips gap={10}>
      {choices.map((choice) => (
        <Chip
          key={choice.value}
          selected={choice.value === filter[by]}
          onTap={() => change({ [by]: choice.value === filter[by] ? '' : choice.value })}
        >
          {tServer(choice.label)}
        </Chip>
      ))}
    </Chips>
  );
  return (
    <DialogFrame
      title={t('筛选')}
      onClose={() => onClose()}
      bottom={
        <Footer>
          <Button variant="plain" wide onTap={() => change(NO_FILTER)}>
            {t('重置')}
          </Button>
          <Button wide onTap={() => onClose(filter)}>
            {t('开始查询')}
          </Button>
        </Footer>
      }
    >
      <Column gap={20} padding={16}>
        {(isDetail || isFrozen) && (
          <Part title={t('关键字搜索')}>
            <Field
              kind="domains"
              value={filter.keyword}
              onInput={(keyword) => change({ keyword })}
              placeholder={t('订单号/域名')}
              lines={2}
              maxLines={8}
              clearable
            />
          </Part>
        )}
        {!isFrozen && (
          <Part title={t('日期筛选')}>
            <Row gap={10}>
              {day('startDate', t('开始日期'))}
              {t('至')}
              {day('endDate', t('结束日期'))}
            </Row>
          </Part>
        )}
        {isDetail && !!kinds.value?.lx.length && (
          <Part title={t('类型筛选')}>{chips('typeOption', kinds.value.lx)}</Part>
        )}
        {(isDetail || (isFrozen && projects.length > 0)) && (
          <Part title={isDetail ? t('项目筛选') : t('类型筛选')}>
            {chips(
              'project',
              projects.map((project) => ({ value: project, label: project })),
            )}
          </Part>
        )}
      </Column>
    </DialogFrame>
  );
}

const Part = ({
  title,
  children,
}: {
  readonly title: string;
  readonly children: preact.ComponentChildren;
}) => (
  <Column gap={10}>
    <Text bold>{title}</Text>
    {children}
  </Column>
);
