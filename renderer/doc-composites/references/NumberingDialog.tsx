import type { ReactNode } from "react";
import { countTemplate } from "../../model/numbering/countTemplate.ts";
import { FormField, TextInput } from "../../ui/controls/formParts.tsx";
import { InfoIconTooltip } from "../../ui/controls/InfoIconTooltip.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./equationTags.css";

interface NumberingDialogProps {
  readonly title: string;
  readonly children: ReactNode;
  readonly onOk: () => void;
  readonly onCancel: () => void;
}

const DialogLayer = modalService.getModalDialog();

/** How something is numbered and what its number looks like, in a dialog as wide as its fields. */
export function NumberingDialog({ title, children, onOk, onCancel }: NumberingDialogProps) {
  return (
    <DialogLayer show>
      <DialogFrame
        show
        title={title}
        size="medium"
        scroll="body"
        style={{ ...modalService.getCenterStyle(), width: "auto" }}
        onOk={onOk}
        onCancel={onCancel}
      >
        <div className="numbering-settings">{children}</div>
      </DialogFrame>
    </DialogLayer>
  );
}

/** What a counter can begin anew with. */
export const resetNumbers = Array.from({ length: 100 }, (_, index) => ({
  key: index + 1,
  value: String(index + 1),
}));

interface CountTemplateFieldProps {
  readonly labelWidth: number;
  /** The word in front of the number, such as "Figure". */
  readonly example: string;
  /** Without one nothing can be typed. */
  readonly template: string | undefined;
  readonly onChange: (template: string) => void;
}

/** A text of the user's around the number. */
export function CountTemplateField(props: CountTemplateFieldProps) {
  const { labelWidth, example, template, onChange } = props;
  const help = (
    <>
      Text to display, <b>{countTemplate.placeholder}</b> will be replaced by actual number. For
      example:
      <br />
      {example} {countTemplate.placeholder}
    </>
  );
  return (
    <FormField
      label="Custom:"
      labelWidth={labelWidth}
      action={template !== undefined && <InfoIconTooltip msg={help} />}
    >
      <TextInput
        style={{ width: 220 }}
        disabled={template === undefined}
        value={template ?? ""}
        onChange={({ target }) => onChange(target.value)}
      />
    </FormField>
  );
}
