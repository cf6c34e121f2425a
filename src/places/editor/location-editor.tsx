import { useEffect, useState } from 'react';

import { PHOTO_BG } from '@/constants/palette';
import { useSignal } from '@/lib/signal';
import { pictureSize } from '@/platform/picture-size';
import { useFrozen } from '@/ui/capsule';
import { FadeLayer } from '@/ui/fade-layer';

import { AnnotatePane } from './annotate-pane';
import { type Pen } from './mark-canvas';
import { MARK_COLORS, markBoard } from './marks';
import { NamePane } from './name-pane';

/** What the user has entered for the photo of a new bookcase. */
export interface LocationDraft {
  /**
   * The photo with the user's drawings, as the base64 text of a JPEG. If this is empty, the caller
   * stores the plain photo.
   */
  base64: string;
  name: string;
}

interface LocationEditorProps {
  visible: boolean;
  photoUri: string | null;
  saveLabel: string;
  recentNames: string[];
  busy?: boolean;
  onCancel: () => void;
  onRetake: () => void;
  onSave: (draft: LocationDraft) => void;
  /** Called once the editor is gone: only then can the camera or another layer open. */
  onClosed?: () => void;
  /** Lets the user draw on the photo before naming the bookcase. */
  annotate?: boolean;
}

const UNMEASURED = 3 / 4;

/** Asks for the name of the bookcase on a new photo. The caller closes the editor. */
export function LocationEditor({ visible, photoUri, onClosed, ...props }: LocationEditorProps) {
  const shown = visible && !!photoUri;
  const photo = useFrozen(photoUri, !photoUri);
  const [pen, setPen] = useState<Pen>({ tool: 'box', color: MARK_COLORS[0] });
  const [opening, setOpening] = useState({ shown, times: 0 });
  if (shown !== opening.shown) {
    setOpening({ shown, times: opening.times + (shown ? 1 : 0) });
  }
  return (
    <FadeLayer visible={shown} onBack={props.onCancel} onClosed={onClosed} color={PHOTO_BG}>
      {photo && (
        <OpenEditor key={opening.times} {...props} photoUri={photo} pen={pen} onPen={setPen} />
      )}
    </FadeLayer>
  );
}

interface OpenEditorProps extends Omit<LocationEditorProps, 'visible' | 'onClosed'> {
  photoUri: string;
  pen: Pen;
  onPen: (pen: Pen) => void;
}

function OpenEditor({ photoUri, annotate = false, pen, onPen, ...props }: OpenEditorProps) {
  const [board] = useState(markBoard);
  const [name, setName] = useState('');
  const [draws, setDraws] = useState(annotate);
  const [picture, setPicture] = useState<string | null>(null);
  const [photo, setPhoto] = useState<{ uri: string; aspect: number | null }>({
    uri: photoUri,
    aspect: null,
  });
  if (photo.uri !== photoUri) {
    setPhoto({ uri: photoUri, aspect: null });
    setDraws(annotate);
    setPicture(null);
  }
  useEffect(() => {
    board.clear();
    if (!annotate) return;
    let current = true;
    const measured = (aspect: number) => current && setPhoto({ uri: photoUri, aspect });
    pictureSize({ uri: photoUri }).then(
      ({ width, height }) => measured(width / height || UNMEASURED),
      () => measured(UNMEASURED),
    );
    return () => {
      current = false;
    };
  }, [photoUri, board, annotate]);
  const marked = useSignal(board.drawing).marks.length > 0;

  if (draws) {
    return (
      <AnnotatePane
        photoUri={photoUri}
        aspect={photo.aspect}
        board={board}
        pen={pen}
        onPen={onPen}
        onCancel={props.onCancel}
        onDone={(drawn) => {
          setPicture(drawn);
          setDraws(false);
        }}
      />
    );
  }
  return (
    <NamePane
      {...props}
      picture={picture ? `data:image/jpeg;base64,${picture}` : photoUri}
      marked={marked}
      busy={props.busy ?? false}
      name={name}
      onName={setName}
      onRemark={annotate ? () => setDraws(true) : undefined}
      onSave={() => props.onSave({ base64: picture ?? '', name: name.trim() })}
    />
  );
}
