/*
 * Shows the settings rows of the family's sheet and hands every tap to its caller. It keeps no
 * state: the switch shows what the family record says, so a change is visible once the caller
 * passes a new record.
 */
import { type FamilyMerge, type FamilyRecord } from '@/api/wire/family';
import { RowGroup } from '@/ui/rows/group-card';
import { SettingRow } from '@/ui/rows/setting-row';
import { Switch } from '@/ui/switch';
import { useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface SettingsCardProps {
  /** Null until the service has told about the family. */
  family: FamilyRecord | null;
  isManager: boolean;
  isOwner: boolean;
  canStartMerge: boolean;
  outgoingMerge: FamilyMerge | null;
  onApproval: (on: boolean) => void;
  onMerge: () => void;
  onCancelMerge: () => void;
  onLeave: () => void;
}

export function SettingsCard(props: SettingsCardProps) {
  // familyRights sets canStartMerge only if there is no merge at all, so with its values at most
  // one of the two merge rows appears.
  const { family, isManager, isOwner, canStartMerge, outgoingMerge } = props;
  const { familyPage: t, settingsPage } = useStrings();
  const c = useColors();
  // An outgoing merge is shown to members too, but only the owner can cancel it. The row for
  // leaving stays pressable for the owner, who loses just the chevron: the leave action then
  // explains why it can't be done.
  return (
    <RowGroup>
      {isManager && family && (
        <SettingRow
          title={settingsPage.approvalTitle}
          sub={settingsPage.approvalSub}
          right={
            <Switch
              accessibilityLabel={settingsPage.approvalTitle}
              value={family.require_approval}
              onValueChange={props.onApproval}
            />
          }
        />
      )}
      {canStartMerge && (
        <SettingRow title={t.mergeSheetTitle} sub={t.mergeRowSub} onPress={props.onMerge} />
      )}
      {outgoingMerge && (
        <SettingRow
          title={t.mergeSheetTitle}
          sub={t.mergeOutgoing(outgoingMerge.theirs.name)}
          subColor={c.accentText}
          value={isOwner ? t.mergeCancel : null}
          valueColor={c.danger}
          chevron={false}
          onPress={isOwner ? props.onCancelMerge : undefined}
        />
      )}
      <SettingRow
        title={t.leaveThisFamily}
        titleColor={c.danger}
        sub={isOwner ? t.leaveOwnerHint : null}
        chevron={!isOwner}
        onPress={props.onLeave}
      />
    </RowGroup>
  );
}
