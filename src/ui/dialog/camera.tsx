import { useEffect, useRef, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import type { PickedFile } from '#/platform/host';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { Image } from '../basic/image';
import { type Close, showPopup } from '../basic/popup';
import { toast } from '../basic/screen';
import { useCamera } from '../basic/use_camera';
import { iconClose } from '../pictures';
import css from './camera.module.css';
import { takePhoto } from './take_photo';

type Taken = PickedFile | 'no camera';

/**
 * Lets the user take a photo, look at it, and accept it or take another one. Resolves to undefined if the user goes back,
 * and to 'no camera' if this page can't use a camera.
 */
export const showCamera = (): Promise<Taken | undefined> =>
  showPopup<Taken>((close) => ({
    variant: 'full',
    label: t('相机'),
    children: <CameraView close={close} />,
  }));

function CameraView({ close }: { readonly close: Close<Taken> }) {
  const video = useRef<HTMLVideoElement>(null);
  const [photo, setPhoto] = useState<PickedFile>();
  const heldAngle = useHeldAngle();
  const camera = useCamera({ video, size: [1920, 1440], isPaused: !!photo });
  const hasWorked = useRef(false);
  useEffect(() => {
    if (camera === true) hasWorked.current = true;
    if (!(camera instanceof Error)) return;
    // After a visit to another app, that app may still be using the camera.
    if (hasWorked.current) toast(t('相机无法打开，请稍后重试'));
    close(hasWorked.current ? undefined : 'no camera');
  }, [camera]);

  const take = async () => {
    video.current!.pause(); // shows that the photo is taken
    const { angle } = screen.orientation;
    const turns = Math.round((angle - (heldAngle.current ?? angle)) / 90);
    const bytes = await takePhoto(video.current!, turns).catch(() => close('no camera'));
    if (bytes) setPhoto({ name: `${Date.now()}.jpg`, bytes });
  };
  return (
    <div class={css.camera}>
      <div class={css.picture}>
        {photo ? (
          <Image src={photo} size="full" fit="contain" label={t('照片')} />
        ) : (
          <video ref={video} muted playsInline />
        )}
      </div>
      {photo ? (
        <footer class={css.answers}>
          <Button variant="plain" wide onTap={() => setPhoto(undefined)}>
            {t('重拍')}
          </Button>
          <Button wide onTap={() => close(photo)}>
            {t('使用照片')}
          </Button>
        </footer>
      ) : (
        <footer class={css.controls}>
          <Button variant="bare" label={t('关闭')} onTap={() => close()}>
            <Icon of={iconClose} size={24} />
          </Button>
          <Button variant="bare" label={t('拍照')} preventDoubleTap disabled={camera !== true} onTap={take}>
            <i class={css.shutter} />
          </Button>
        </footer>
      )}
    </div>
  );
}

/**
 * Returns how the user holds the phone, in degrees like `screen.orientation.angle`. The two differ if the phone doesn't
 * turn its screen. A phone that lies flat keeps its last angle. Undefined if the device has no sensor.
 */
function useHeldAngle(): { readonly current: number | undefined } {
  const angle = useRef<number>(undefined);
  useEffect(() => {
    const follow = ({ accelerationIncludingGravity: up }: DeviceMotionEvent) => {
      const [x, y, z] = [up?.x ?? 0, up?.y ?? 0, up?.z ?? 0];
      if (Math.hypot(x, y) * 2 > Math.abs(z)) angle.current = (Math.atan2(x, y) * 180) / Math.PI;
    };
    addEventListener('devicemotion', follow);
    return () => removeEventListener('devicemotion', follow);
  }, []);
  return angle;
}
