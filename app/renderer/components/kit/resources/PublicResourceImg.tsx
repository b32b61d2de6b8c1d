import clsx from 'clsx';
import { type ComponentProps, memo, useState } from 'react';
import { Icon } from '../icons';
import { useLoadResource } from './useLoadResource';
import './PublicResourceImg.css';

interface PublicResourceImgProps extends Omit<ComponentProps<'img'>, 'onError'> {
  onError?: () => void;
}

function LoadingImg({ src, alt = '', className, onError, onLoad, ...rest }: PublicResourceImgProps) {
  const { staticResourceUrl } = useLoadResource({ src, onError });
  const [isLoaded, setLoaded] = useState(false);
  return (
    <>
      {!isLoaded && <Icon.Loader className="public-resource-img__loader" />}
      <img
        {...rest}
        src={staticResourceUrl}
        alt={alt}
        className={clsx(className, !isLoaded && 'public-resource-img--hidden')}
        onError={onError}
        onLoad={(event) => {
          setLoaded(true);
          onLoad?.(event);
        }}
      />
    </>
  );
}

export const PublicResourceImg = memo((props: PublicResourceImgProps) =>
  props.src ? <LoadingImg {...props} /> : null,
);
