interface SvgSpinnerProps {
  width: number;
  height: number;
  noOverlay?: boolean;
}

// The upper half of the ring between the radii 19.1 and 23.
const halfRing = "M27 50a23 23 0 0 1 46 0h-3.9a19.1 19.1 0 0 0-38.2 0z";

/** Drawn inside an SVG drawing of this size while it is being renewed. */
export function SvgSpinner({ width, height, noOverlay }: SvgSpinnerProps) {
  return (
    <>
      {!noOverlay && <rect width={width} height={height} fill="black" opacity="0.35" />}
      <g transform={`translate(${width / 2 - 24} ${height / 2 - 26}) scale(0.5)`}>
        <path d={halfRing} fill="white">
          <animateTransform
            attributeName="transform"
            type="rotate"
            from="0 50 50"
            to="360 50 50"
            dur="1s"
            repeatCount="indefinite"
          />
        </path>
      </g>
    </>
  );
}
