import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { Image } from '../basic/image';
import { dialogBgTopService, iconClose } from '../pictures';
import { useLongPress } from '../text/long_press';
import css from './contact.module.css';

interface ContactHeaderProps {
  readonly title: string;
  readonly onClose: () => void;
}

/** The header of a dialog that shows how to contact customer service. */
export const ContactHeader = ({ title, onClose }: ContactHeaderProps) => (
  <header class={css.head}>
    <Icon of={dialogBgTopService} size={[311, 50]} />
    <h2>{title}</h2>
    <Button variant="bare" label={t('关闭')} onTap={onClose}>
      <Icon of={iconClose} size={24} color="var(--subtitle)" />
    </Button>
  </header>
);

interface ContactCodeProps {
  readonly src: string;
  readonly size?: number;
  readonly framed?: boolean;
  /** Called when the user holds a finger on the QR code. */
  readonly onLongPress: () => unknown;
  /** The caption, which says whose QR code it is. */
  readonly children: ComponentChildren;
}

/** A contact's QR code. The user can scan it, or hold a finger on it, for example to save it. */
export function ContactCode({ src, size = 112, framed, onLongPress, children }: ContactCodeProps) {
  const { fingers } = useLongPress(onLongPress);
  return (
    <figure class={`${css.code} ${framed ? css.framed : ''}`}>
      <div {...fingers}>
        <Image src={src} size={size} label={t('二维码')} />
      </div>
      <figcaption>{children}</figcaption>
    </figure>
  );
}
