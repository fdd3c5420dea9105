import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Chips } from '../basic/chips';
import { Icon } from '../basic/icon';
import { Divider } from '../basic/layout';
import { iconClose, iconDropRoundDown, iconDropRoundUp } from '../pictures';
import css from './active_filters.module.css';

interface ActiveFiltersProps {
  readonly of: readonly { readonly key: string; readonly text: string }[];
  /** Called when the user expands the filters. */
  readonly onOpen?: () => unknown;
  readonly onRemove: (key: string) => void;
  readonly onReset: () => unknown;
}

/** The active filters of a list. Collapsed, it shows only their number. */
export function ActiveFilters({ of: conditions, onOpen, onRemove, onReset }: ActiveFiltersProps) {
  const [open, setOpen] = useState(false);
  if (conditions.length === 0) return null;
  const fold = () => {
    if (!open) void onOpen?.();
    setOpen(!open);
  };
  return (
    <section class={css.conditions}>
      <p>
        <b>
          {t('已筛选条件')}(<b>{conditions.length}</b>)
        </b>
        <Button variant="bare" onTap={onReset}>
          {t('重置条件')}
        </Button>
        <Divider />
        <Button variant="bare" onTap={fold}>
          {open ? t('收起') : t('展开')}
          <Icon of={open ? iconDropRoundUp : iconDropRoundDown} size={12} />
        </Button>
      </p>
      <div class={css.fold} inert={!open}>
        <div>
          <div>
            <Chips>
              {conditions.map(({ key, text }) => (
                <ActiveFilter key={key} text={text} onRemove={() => onRemove(key)} />
              ))}
            </Chips>
          </div>
        </div>
      </div>
    </section>
  );
}

interface ActiveFilterProps {
  readonly text: string;
  readonly onRemove: () => void;
}

/** An active filter. A tap removes it. */
export const ActiveFilter = ({ text, onRemove }: ActiveFilterProps) => (
  <button type="button" class={css.condition} onClick={onRemove} data-in-turn>
    <span>{text}</span>
    <Icon of={iconClose} size={12} />
  </button>
);
