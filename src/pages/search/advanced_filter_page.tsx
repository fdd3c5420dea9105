/*
 * Draws the filter form as a side menu of pages with a bar of answers below it. The form arrives
 * through `logic.form`, and each section of the chosen page goes to `FilterSection`, which writes
 * back to the same `logic`. The bar and the sheet of chosen conditions both read `logic.chips`, so
 * they show the same conditions as the form. Nothing is kept in the components themselves.
 */
import { condition } from '#/base/filter/advanced_filter';
import { t, tServer } from '#/base/i18n';
import { page } from '#/navigation';
import { user } from '#/services/user';
import {
  ActiveFilter,
  Button,
  Chips,
  Column,
  DialogFrame,
  Icon,
  Page,
  ResourceView,
  Row,
  showModal,
  SideMenu,
  Text,
  toast,
} from '#/ui';
import { iconMinArrowRight } from '#/ui/pictures';
import { AdvancedFilterLogic } from './advanced_filter_logic';
import { FilterSection } from './advanced_filter_parts';

interface LogicProps {
  readonly logic: AdvancedFilterLogic;
}

export default page(AdvancedFilterLogic, function AdvancedFilterPage({ logic }) {
  return (
    <Page
      title={t('高级筛选')}
      action={{ text: t('保存设置'), onTap: () => logic.save(), hidden: !logic.canSave }}
      bottom={<Answers logic={logic} />}
      white
    >
      <ResourceView of={logic.form} noPull>
        {(filter) => {
          // Pages for agents are left out for other users. `logic.page` is an index into this
          // shortened list, not into `filter.menu`: from A, B (agent) and C, a user who isn't an
          // agent gets A and C, and index 1 means C. The menu and the content must therefore use
          // the same `pages`.
          const pages = filter.menu.filter(({ isAgent }) => !isAgent || user.isAgent);
          return (
            <SideMenu
              of={pages.map((each) => ({ name: tServer(each.name), marked: !!condition(filter, each) }))}
              chosen={logic.page}
              onChoose={(at) => (logic.page = at)}
            >
              <Column gap={16} padding={[12, 12]}>
                {pages[logic.page]?.children.map((section, i) => (
                  <FilterSection key={i} of={section} logic={logic} />
                ))}
              </Column>
            </SideMenu>
          );
        }}
      </ResourceView>
    </Page>
  );
});

function Answers({ logic }: LogicProps) {
  const count = logic.chips.length;
  return (
    <Column grow gap={10}>
      {count > 0 ? (
        <Button variant="bare" onTap={() => showConditions(logic)}>
          <Row gap={4}>
            <Text tone="subtitle" grow>
              {t('已添加')}
              <Text tone="warning-text" font="figures" bold>{` ${count} `}</Text>
              {t('个条件')}
            </Text>
            <Text tone="subtitle" size={13}>
              {t('点击查看')}
            </Text>
            <Icon of={iconMinArrowRight} size={16} />
          </Row>
        </Button>
      ) : (
        <Text tone="primary" align="center">
          {t('您还没有添加条件哦!')}
        </Text>
      )}
      <Row gap={10}>
        <Button variant={count > 0 ? 'plain' : 'outline'} wide onTap={() => logic.reset()}>
          {t('重置条件')}
        </Button>
        <Button wide disabled={!logic.form.value} onTap={() => logic.apply()}>
          {t('立即筛选')}
        </Button>
      </Row>
    </Column>
  );
}

/** Shows all chosen conditions. The user can remove each of them. */
function showConditions(logic: AdvancedFilterLogic): unknown {
  // Without conditions the sheet would be empty, so a toast appears instead.
  if (logic.chips.length === 0) return toast(t('请先添加条件'));
  return showModal<void>('sheet', (close) => <ChosenConditions logic={logic} close={close} />);
}

function ChosenConditions({ logic, close }: LogicProps & { readonly close: () => void }) {
  const { chips } = logic;
  // Runs when a chip in the sheet is removed. The chip's `key` tells the logic which condition to
  // drop.
  const remove = (key: string) => {
    logic.removeChip(key);
    // `chips` was read at render, before the removal, so the list is read again from the logic.
    // Removing the last of the conditions closes the sheet.
    if (logic.chips.length === 0) close();
  };
  return (
    <DialogFrame title={`${t('已添加的条件')}(${chips.length})`} onClose={close}>
      <Column padding={[12, 16]}>
        <Chips gap={9}>
          {chips.map(({ key, text1, text2 }) => (
            <ActiveFilter key={key} text={`${tServer(text1)}：${text2}`} onRemove={() => remove(key)} />
          ))}
        </Chips>
      </Column>
    </DialogFrame>
  );
}
